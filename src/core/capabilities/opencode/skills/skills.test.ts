import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readFile, readdir, stat, symlink, writeFile } from 'node:fs/promises'
import type { RequestListener } from 'node:http'
import { join } from 'node:path'
import { buffer } from 'node:stream/consumers'
import { beforeEach, expect, test } from 'vitest'
import { windowsLacks } from '../../../../../dev/testing/windows_lacks.ts'
import { ZipFile } from 'yazl'
import type { AssistantHome } from '../../../testing/assistant_home.ts'
import { enterAssistantHome } from '../../../testing/enter_assistant_home.ts'
import { serveOnLoopback } from '../../../testing/loopback_server.ts'
import { installVozivAvoSkill } from './opencode_vozivavo_install.ts'
import { installLocalSkill, installSkillFromPackage, reinstallSkill, uninstallLocalSkill } from './skill_install.ts'
import { listAllSkills } from './skill_listing.ts'

const NEW = '---\nname: weekly\ndescription: 周报\n---\n新的做法'
let home: AssistantHome
let root: string

beforeEach(async () => {
  home = await enterAssistantHome()
  root = join(home.home, '.strivo', 'skills')
  await home.writeSkill('weekly', '原来的做法')
})

const installed = () => readFile(join(root, 'weekly', 'SKILL.md'), 'utf8')
const everything = () => readdir(home.home, { recursive: true })

function zipOf(files: Record<string, string | { text: string; mode: number }>): Promise<Buffer> {
  const zip = new ZipFile()
  for (const [name, file] of Object.entries(files)) {
    const { text, mode } = typeof file === 'string' ? { text: file, mode: 0o100644 } : file
    zip.addBuffer(Buffer.from(text), name, { mode })
  }
  zip.end()
  return buffer(zip.outputStream)
}

async function installZip(bytes: Buffer) {
  const packagePath = join(home.root, '周报.ZIP')
  await writeFile(packagePath, bytes)
  return installSkillFromPackage({ packagePath, overwrite: true })
}

/** The writer refuses what an attacker would write. */
const patched = (zip: Buffer, from: string, to: string) =>
  Buffer.from(zip.toString('latin1').replaceAll(from, to), 'latin1')

function declaring(zip: Buffer, size: number): Buffer {
  zip.writeUInt32LE(size, zip.lastIndexOf('PK\x01\x02') + 24)
  return zip
}

test('each name is listed once, with the texts of its agent file', async () => {
  await home.writeSkill('1/2/3/4/5/6/7/8/deep', '# deep')
  await home.writeSkill('1/2/3/4/5/6/7/8/9/deeper', '# deeper')
  await home.writeSkill('inner', '---\ninternal: TRUE\n---\n')
  await home.writeFile(
    join(root, 'weekly/agents/openai.yaml'),
    'a:\r\n  display_name: "周报\\"简\\""\r\n  short_description: 写',
  )
  for (const name of ['weekly', 'foreign']) await home.writeFile(join(home.home, 'skills', name, 'SKILL.md'), '别处的')
  expect((await listAllSkills()).filter(({ builtin }) => !builtin)).toMatchObject([
    { id: 'custom:deep', description: 'No description', removable: true },
    { name: 'foreign', removable: false },
    { name: 'inner', hidden: true, removable: false },
    { displayName: '周报"简"', description: '写', location: join(root, 'weekly') },
  ])
})

test('a folder replaces a skill only when asked to, and a reinstall leaves it in place', async () => {
  const sourceDir = join(home.cwd, 'weekly')
  await home.writeFile(join(sourceDir, 'SKILL.md'), NEW)
  await home.writeFile(join(root, 'weekly/old.txt'), '')
  expect(await installLocalSkill({ sourceDir })).toMatchObject({ success: false, code: 'SKILL_EXISTS' })
  const answers = await Promise.all([1, 2, 3].map(() => installLocalSkill({ sourceDir, overwrite: true })))
  expect(answers.map(({ success }) => success)).toEqual([true, true, true])
  expect(await reinstallSkill(join(root, 'weekly'))).toMatchObject({ skill: { description: '周报' } })
  expect((await readdir(join(root, 'weekly'))).toSorted()).toEqual(['SKILL.md', 'agents'])
  expect(await readdir(join(root, '..'))).toEqual(['skills'])
  expect(await installLocalSkill({ sourceDir, targetName: '../b:c' })).toMatchObject({ skill: { id: 'custom:-b-c' } })
})

test('a bad name and a source inside its target change nothing', async () => {
  await home.writeSkill('weekly/part')
  await home.writeFile(join(home.cwd, 'SKILL.md'), NEW)
  const before = await everything()
  const install = (targetName: string, sourceDir = home.cwd) =>
    installLocalSkill({ sourceDir, targetName, overwrite: true })
  for (const name of ['.', '..']) expect(await install(name)).toEqual({ success: false, error: '技能目录名称无效' })
  expect(await install('weekly', join(root, 'weekly/part'))).toMatchObject({ success: false })
  expect([await everything(), await installed()]).toEqual([before, '原来的做法'])
})

test.skipIf(windowsLacks('pipe files'))('a copy that fails changes nothing', async () => {
  await home.writeFile(join(home.cwd, 'SKILL.md'), NEW)
  execFileSync('mkfifo', [join(home.cwd, 'pipe')])
  const before = await everything()
  const copy = installLocalSkill({ sourceDir: home.cwd, targetName: 'weekly', overwrite: true })
  await expect(copy).rejects.toThrow('FIFO')
  expect([await everything(), await installed()]).toEqual([before, '原来的做法'])
})

test.each([
  [{ 'SKILL.md': NEW }, 'weekly'],
  [{ 'SKILL.md': '没有名字' }, '周报'],
  [{ 'readme.txt': '', 'tools/a/mine/SKILL.md': NEW }, 'mine'],
])('the package %j is installed as %s', async (files, directoryName) => {
  expect(await installZip(await zipOf(files))).toMatchObject({ success: true, skill: { directoryName } })
})

test('scripts stay executable, GBK names are read, and a link leads nothing out of the package', async () => {
  const zip = await zipOf({
    'SKILL.md': NEW,
    'run.sh': { text: '', mode: 0o104755 },
    'XXXX.md': '',
    out: { text: home.cwd, mode: 0o120777 },
    'out/evil': 'x',
  })
  expect(await installZip(patched(zip, 'XXXX', '\xd6\xd0\xce\xc4'))).toMatchObject({ success: true })
  expect((await stat(join(root, 'weekly/run.sh'))).mode & 0o4100).toBe(windowsLacks('permissions') ? 0 : 0o100)
  expect(existsSync(join(root, 'weekly/中文.md'))).toBe(true)
  expect(await readdir(home.cwd)).toEqual([])
})

const ZEROS = { 'SKILL.md': NEW, zeros: '\0'.repeat(1 << 20) }
test.each<[string, () => Promise<Buffer>, RegExp]>([
  ['".."', async () => patched(await zipOf({ 'SKILL.md': NEW, 'XX/evil': '' }), 'XX/', '../'), /路径不合法/],
  ['4 GB', async () => declaring(await zipOf(ZEROS), 4e9), /超过 1 GB/],
  ['more than it declares', async () => declaring(await zipOf(ZEROS), 10), /^解压技能 ZIP 包失败，请确认文件未损坏$/],
  ['a skill too deep', () => zipOf({ 'a/b/c/weekly/SKILL.md': NEW }), /未找到 SKILL.md/],
  ['no end', async () => (await zipOf(ZEROS)).subarray(0, 200), /^解压技能 ZIP 包失败，请确认文件未损坏$/],
])('a package with %s is refused', async (_case, make, error) => {
  expect(await installZip(await make())).toEqual({
    success: false,
    code: 'INVALID_SKILL_PACKAGE',
    error: expect.stringMatching(error),
  })
  expect(await installed()).toBe('原来的做法')
})

test.skipIf(windowsLacks('links'))('only what lies in the skill root is removed', async () => {
  await home.writeFile(join(home.cwd, 'letters/a.txt'), '')
  await symlink(home.cwd, join(root, 'link'))
  for (const location of [root, `${root}/..`, `${root}-old/a`, join(root, 'link/letters')])
    expect(await uninstallLocalSkill(location)).toEqual({ success: false, error: '只允许删除本地 skills 目录中的技能' })
  for (const name of ['link', 'x/../weekly'])
    expect(await uninstallLocalSkill(`${root}/${name}`)).toEqual({ success: true })
  expect([await readdir(root), await readdir(home.cwd)]).toEqual([[], ['letters']])
})

const PACKAGE = await zipOf({ 'SKILL.md': NEW })
const DIGEST = createHash('sha256').update(PACKAGE).digest('hex')
const hub: RequestListener = ({ url = '' }, response) => {
  const hops = Number(url.slice(1))
  if (hops) response.writeHead(302, { location: String(hops - 1) }).end()
  else if (hops === 0) response.writeHead(200, { 'content-type': 'Application/zip; x=1' }).end(PACKAGE)
  else if (url === '/open') response.writeHead(307, { location: 'http://hub.invalid/0' }).end()
  else if (url === '/page') response.writeHead(200, { 'content-type': 'text/html' }).end('<html>')
  else if (url === '/untyped') response.end('<html>')
  else if (url === '/declared') response.writeHead(200, { 'content-length': 7e7 }).write('PK')
  else if (url === '/endless') response.write(Buffer.alloc(65 << 20))
  else if (url === '/cut') response.writeHead(200, { 'content-length': 99 }).write('PK', () => response.destroy())
  else if (url === '/stalled') response.write('PK')
  else response.writeHead(404).end()
}

test('a hub package is fetched through five redirects and checked against its digest', async () => {
  const request = { downloadUrl: `${await serveOnLoopback(hub)}/5`, sha256: DIGEST.toUpperCase() }
  expect(await installVozivAvoSkill(request)).toMatchObject({ code: 'SKILL_EXISTS', sha256: DIGEST })
  expect(await installVozivAvoSkill({ ...request, overwrite: true })).toMatchObject({ success: true, sha256: DIGEST })
  expect(await installed()).toBe(NEW)
})

test.each([
  ['/0', 'a'.repeat(64), '技能包 SHA-256 摘要不匹配，已取消安装'],
  ['/0', 'a'.repeat(63), '服务端返回的技能包 SHA-256 摘要格式不正确'],
  ['/6', '', '技能包下载重定向次数过多'],
  ['/open', '', '技能包缺少 SHA-256 摘要，只能通过 HTTPS 地址下载'],
  ['ftp://hub.invalid/a', '', '技能下载地址只支持绝对 HTTP(S) 地址'],
  ['/none', '', '技能包下载状态异常（404）'],
  ['/page', '', '技能下载响应不是受支持的 ZIP 内容类型'],
  ['/untyped', '', '下载内容不是合法的 ZIP 技能包'],
  ['/declared', '', '技能 ZIP 包过大，已超过 64 MB 上限'],
  ['/endless', '', '技能 ZIP 包过大，已超过 64 MB 上限'],
  ['/cut', '', '技能包下载连接提前中断'],
  ['/stalled', '', '技能包下载超时'],
])('the hub address %s with the digest "%s": %s', async (path, sha256, error) => {
  const downloadUrl = new URL(path, await serveOnLoopback(hub)).href
  const answer = await installVozivAvoSkill(
    { downloadUrl, sha256, overwrite: true },
    path === '/stalled' ? 200 : undefined,
  )
  expect(answer).toEqual({ success: false, code: 'INVALID_SKILL_PACKAGE', error })
  expect(await installed()).toBe('原来的做法')
})
