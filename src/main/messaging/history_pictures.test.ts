/** A version of a real core, shown in a page that may load pictures from the program's own addresses only. */
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, symlinkSync, writeFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { NOTE_TYPE } from '../../base/constants.ts'
import type { RichNoteHistoryPayload } from '../../base/model/note_history_model.ts'
import { type CoreProcess, startCore } from '../../core/testing/core_process.ts'
import { HistoryPage } from '../../core/testing/history_page.ts'
import { installNoteHistoryProtocolHandlers } from './history_pictures.ts'
import { Shell } from '../shell/shell.ts'
import type { ShellWindow } from '../shell/window.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

/** 3 by 2 pixels; the notice in the place of a missing picture is 240 wide. */
const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAMAAAACCAIAAAASFvFNAAAAEElEQVR4nGP4z8AARAwQCgAf7gP9i18U1AAAAABJRU5ErkJggg==',
  'base64',
)
const SCHEMES = 'strivo-history-remote: strivo-history-resource: strivo-current-note-resource:'
const folder = mkdtempSync(join(tmpdir(), 'pictures-'))
const web = createServer((_request, response) => response.end(PICTURE))
let core: CoreProcess
let shell: Shell
let window: ShellWindow
let isSignedIn = true
let noteId = ''
let objectName = ''
/** The address that the version gives its picture. */
let stored = ''

beforeAll(async () => {
  mkdirSync(join(folder, 'pages'))
  const policy = `<meta http-equiv="Content-Security-Policy" content="img-src ${SCHEMES}">`
  writeFileSync(join(folder, 'pages/version.html'), `<!doctype html><meta charset=utf-8>${policy}<body>`)
  await once(web.listen(0, '127.0.0.1'), 'listening')
  core = await startCore()
  noteId = (await core.call('/note/createNote', { noteName: '周报' })).data?.noteId ?? ''
  const srcPath = join(folder, 'a.png')
  writeFileSync(srcPath, PICTURE)
  objectName = ((await core.call('/note/addImgFile', { noteId, srcPath })).data as { objectName: string }).objectName
  const page = new HistoryPage(core, noteId, NOTE_TYPE.RICH)
  await page.capture({ title: '', html: `<img data-mce-jmq-id="${objectName}">`, extContent: '' })
  const versionId = (await page.list()).data?.[0]?.versionId ?? ''
  const payload = (await page.read(versionId)).data?.payload as RichNoteHistoryPayload | undefined
  stored = /src="([^"]+)"/.exec(payload?.html ?? '')?.[1] ?? ''

  shell = await Shell.start({ profile: join(folder, 'profile'), pages: join(folder, 'pages'), headless: true })
  const { cacheRoot } = core.folders
  installNoteHistoryProtocolHandlers(shell, {
    getStorageContext: () => (isSignedIn ? { userId: 'u1', cacheRoot } : undefined),
  })
  window = await shell.open({ page: 'version.html' })
  if (window.loading) await once(window, 'did-finish-load')
})

afterAll(async () => {
  await shell?.quit()
  await core?.stop()
  web.close()
  await removeFolder(folder)
})

/** How wide the page shows the picture; 0 when it may not load it. */
const widthOf = (address: string) =>
  window.evaluate(`new Promise((done) => {
    const image = new Image()
    image.onload = () => done(image.naturalWidth)
    image.onerror = () => done(0)
    image.src = ${JSON.stringify(address)}
  })`)
const present = (note: string, name: string) =>
  `strivo-current-note-resource://image?noteId=${encodeURIComponent(note)}&objectName=${encodeURIComponent(name)}`

test('a page shows the pictures of versions, of the note and of the web by their addresses, and no others', async () => {
  const origin = `http://127.0.0.1:${(web.address() as AddressInfo).port}`
  const file = join(core.folders.data, noteId, 'res', objectName)
  expect(await readFile(file)).toEqual(PICTURE)
  const byAddress = [stored, present(noteId, objectName), remote(`${origin}/a.png`)]
  expect(await Promise.all(byAddress.map(widthOf))).toEqual([3, 3, 3])
  expect(await Promise.all([`file://${file}`, `${origin}/a.png`].map(widthOf))).toEqual([0, 0])
})

const remote = (address: string) => `strivo-history-remote://image?url=${encodeURIComponent(address)}`

test('a notice stands in the place of whatever is no picture of the account', async () => {
  const res = join(core.folders.data, noteId, 'res')
  writeFileSync(join(res, 'text.png'), 'text')
  symlinkSync(join(folder, 'a.png'), join(res, 'link.png'))
  const refused = [
    stored.toUpperCase().replace(/^[^:]*/, 'strivo-history-resource'),
    `${stored}x`,
    `strivo-history-resource://blob/${encodeURIComponent(`../notes/${objectName}`)}`,
    present(noteId, 'text.png'),
    present(noteId, 'link.png'),
    present(noteId, `../res/${objectName}`),
    present('..', objectName),
    remote('ftp://host/a.png'),
  ]
  expect(await Promise.all(refused.map(widthOf))).toEqual(refused.map(() => 240))
  isSignedIn = false
  expect(await widthOf(`${stored}?again`)).toBe(240)
})
