/** What Windows and macOS are asked through their own helpers, and how the answers are read. */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ATTEMPT_MS } from '../../../dev/time_limits.ts'
import { Clipboard } from './clipboard.ts'
import { type FileRequest, systemPicker } from './file_dialogs.ts'
import { registerScheme } from './links.ts'
import { loginItem } from './login_item.ts'
import { createTray } from './tray.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const HOSTILE = `'; $(calc) "墨" %PATH%`
const PNG = Buffer.from('89504e470d0a1a0aff00', 'hex')
let folder: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'stand-ins-'))
  for (const tool of ['powershell', 'reg', 'osascript']) {
    const script = `#!/bin/sh\nexec "${process.execPath}" "${import.meta.dirname}/stand_ins.mjs" ${tool} "$@"\n`
    writeFileSync(join(folder, tool), script, { mode: 0o755 })
  }
  vi.stubEnv('PATH', `${folder}${delimiter}${process.env.PATH}`)
  vi.stubEnv('STAND_INS', folder)
})
afterEach(async () => {
  vi.unstubAllEnvs()
  await removeFolder(folder)
})

const laidReady = (answer: string | Uint8Array) => writeFileSync(join(folder, 'answer'), answer)
const asked = () => {
  const lines = readFileSync(join(folder, 'asked'), 'utf8').trim().split('\n')
  return lines.map((line) => JSON.parse(line) as { args: string[]; input: string; dialog: string; options: unknown })
}

const FILTERS = [{ name: '图片', extensions: ['png', 'jpg'] }]
const request = (more: Partial<FileRequest>): FileRequest => ({
  kind: 'files',
  isMultiple: false,
  title: HOSTILE,
  filters: FILTERS,
  ...more,
})

test('Windows shows its file dialogs, and their texts never become part of a script', async () => {
  const pickFiles = systemPicker('win32')
  laidReady('C:\\图\\a b.png\nC:\\图\\c.jpg')
  const defaultPath = join(folder, '周报.png')
  expect(await pickFiles(request({ isMultiple: true, defaultPath }))).toEqual(['C:\\图\\a b.png', 'C:\\图\\c.jpg'])
  laidReady('')
  expect(await pickFiles(request({ kind: 'folder' }))).toEqual([])

  const [files, ofFolder] = asked()
  expect(JSON.parse(files?.input ?? '')).toEqual({
    kind: 'files',
    isMultiple: true,
    title: HOSTILE,
    folder,
    name: '周报.png',
    filter: '图片|*.png;*.jpg',
  })
  expect(files?.args).toEqual(ofFolder?.args)
  expect(files?.args.join()).not.toMatch(/calc|"/)
})

test('macOS shows its file dialogs, and their texts never become part of a script', async () => {
  const pickFiles = systemPicker('darwin')
  laidReady(JSON.stringify(['/图/a b.png', '/图/c.jpg']))
  expect(await pickFiles(request({ isMultiple: true }))).toEqual(['/图/a b.png', '/图/c.jpg'])
  laidReady(JSON.stringify('/图/周报'))
  expect(await pickFiles(request({ kind: 'save', defaultPath: join(folder, '周报') }))).toEqual(['/图/周报.png'])
  rmSync(join(folder, 'answer')) // the user cancels
  expect(await pickFiles(request({ kind: 'folder' }))).toEqual([])

  expect(asked().map(({ dialog, options }) => [dialog, options])).toEqual([
    ['file', { withPrompt: HOSTILE, ofType: ['png', 'jpg'], multipleSelectionsAllowed: true }],
    ['name', { withPrompt: HOSTILE, defaultLocation: folder, defaultName: '周报' }],
    ['folder', { withPrompt: HOSTILE }],
  ])
  expect(JSON.stringify(asked().map(({ args }) => args))).not.toContain('calc')
})

test('texts, pictures and files go over the clipboard of macOS', async () => {
  const clipboard = new Clipboard(false, 'darwin')
  await clipboard.writeText(`${HOSTILE}\n`)
  expect(await clipboard.readText()).toBe(`${HOSTILE}\n`)
  expect(await clipboard.readImage()).toHaveLength(0)
  await clipboard.writeImage(PNG)
  expect(await clipboard.readImage()).toEqual(PNG)
  expect(await clipboard.readText()).toBe('')
  await clipboard.writeFiles(['/图/a b.png', '/图'])
  expect(await clipboard.readFiles()).toEqual(['/图/a b.png', '/图'])
})

test('texts, pictures and files go over the clipboard of Windows', async () => {
  const clipboard = new Clipboard(false, 'win32')
  await clipboard.writeText(HOSTILE)
  await clipboard.writeFiles(['/图/a b.png', '/图'])
  expect(asked().map(({ input }) => input)).toEqual([HOSTILE, '/图/a b.png\n/图'])
  expect(
    asked()
      .flatMap(({ args }) => args)
      .join(),
  ).not.toMatch(/calc|"/)
  laidReady(PNG)
  expect(await clipboard.readImage()).toEqual(PNG)
  laidReady('/图/a b.png\n/图')
  expect(await clipboard.readFiles()).toEqual(['/图/a b.png', '/图'])
})

test('Windows shows the tray icon, and its menu does what the user chooses', async () => {
  laidReady('click\r\n2\r\n')
  const chosen: string[] = []
  const icon = await createTray({ title: '墨笺笔记', icon: '/i.png', onClick: () => chosen.push('icon') }, 'win32')
  const item = (label: string) => ({ label, click: () => chosen.push(label) })
  icon.setMenu([item('打开'), { type: 'separator' }, item('退出')])
  await vi.waitFor(() => expect(chosen).toEqual(['icon', '退出']), ATTEMPT_MS)
  const [shown] = asked()
  expect(JSON.parse(shown?.input ?? '')).toMatchObject({
    title: '墨笺笔记',
    labels: ['打开', '-', '退出'],
    program: process.pid,
  })
  icon.destroy()
})

test('macOS shows the tray icon, and its menu does what the user chooses', async () => {
  laidReady('"退出"')
  const chosen: string[] = []
  const icon = await createTray({ title: '墨笺笔记', icon: '/i.png', onClick: () => chosen.push('icon') }, 'darwin')
  const item = (label: string) => ({ label, click: () => chosen.push(label) })
  icon.setMenu([item('打开'), { type: 'separator' }, item('退出')])
  await vi.waitFor(() => expect(chosen).toEqual(['icon', '退出']), ATTEMPT_MS)
  icon.destroy()
})

test('a helper that fails says why', async () => {
  writeFileSync(join(folder, 'powershell'), '#!/bin/sh\necho "clipboard is busy" >&2\nexit 1\n', { mode: 0o755 })
  await expect(new Clipboard(false, 'win32').writeText('a')).rejects.toThrow('clipboard is busy')
})

const COMMAND = ['C:\\Program Files\\node.exe', 'C:\\墨 & 笺\\index.js']
const RUN = String.raw`HKCU\Software\Microsoft\Windows\CurrentVersion`

test('Windows starts the program at login, unless the user has switched it off in the task manager', async () => {
  const item = loginItem(folder, 'strivo', 'win32')
  expect(await item.isSet()).toBe(false)
  await item.set('墨笺笔记', COMMAND)
  expect(await item.isSet()).toBe(true)
  const registry = JSON.parse(readFileSync(join(folder, 'registry'), 'utf8')) as Record<string, string>
  expect(registry).toEqual({
    [`${RUN}\\Run > strivo`]: `conhost.exe --headless "${COMMAND[0]}" "${COMMAND[1]}"`,
  })

  const switchedOff = { ...registry, [`${RUN}\\Explorer\\StartupApproved\\Run > strivo`]: '0300000012' }
  writeFileSync(join(folder, 'registry'), JSON.stringify(switchedOff))
  expect(await item.isSet()).toBe(false)
  await item.set('墨笺笔记', COMMAND)
  expect(await item.isSet()).toBe(true)
  await item.remove()
  await item.remove()
  expect(await item.isSet()).toBe(false)
})

test('macOS starts the program at login', async () => {
  const settings = join(folder, 'Application Support')
  mkdirSync(settings)
  const item = loginItem(settings, 'strivo', 'darwin')
  await item.set('墨笺笔记', ['/usr/bin/node', '/墨 & <笺>/index.js'])
  expect(await item.isSet()).toBe(true)
  const entry = join(folder, 'LaunchAgents', 'strivo.plist')
  const text = readFileSync(entry, 'utf8')
  const dom = /<array>(.*)<\/array>/s
    .exec(text)?.[1]
    ?.trim()
    .split(/\s*\n\s*/)
  expect(dom).toEqual(['<string>/usr/bin/node</string>', '<string>/墨 &amp; &lt;笺>/index.js</string>'])
  await item.remove()
  expect(existsSync(entry)).toBe(false)
})

test('Windows opens links of the program with it', async () => {
  const options = { scheme: 'strivo', name: '墨笺笔记', command: COMMAND, icon: '', platform: 'win32' } as const
  expect(await registerScheme(options)).toBe(true)
  const key = String.raw`HKCU\Software\Classes\strivo`
  expect(JSON.parse(readFileSync(join(folder, 'registry'), 'utf8'))).toEqual({
    [`${key} > (Default)`]: 'URL:strivo',
    [`${key} > URL Protocol`]: '',
    [`${key}\\shell\\open\\command > (Default)`]: `conhost.exe --headless "${COMMAND[0]}" "${COMMAND[1]}" "%1"`,
  })
})
