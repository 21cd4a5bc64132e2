/** Client and daemon as users run them, each tool on a computer of its own, against one development cloud. */
import { existsSync, readFileSync, readdirSync, readlinkSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { startCloud } from '../../../dev/cloud/cloud.ts'
import { takeLock } from '../../base/node/file_lock.ts'
import type { OpenModelNoteItem } from '../../base/open_model_routes.ts'
import { CliTool } from '../testing/cli_tool.ts'
import { OutsideTool } from '../testing/outside_tool.ts'

const PASSWORD = 'secret-77'
const RUNNING = 'Strivo CLI 已在后台运行。'
const ALL = { note: true, schedule: true, office: true }
const [FIRST, SECOND] = ['13800000001', '13800000002'] as const

const cloud = await startCloud()
afterAll(() => cloud.close())
const { userId } = cloud.control.createAccount({ mobile: FIRST, password: PASSWORD })
const { userId: otherId } = cloud.control.createAccount({ mobile: SECOND, password: PASSWORD })
const content = JSON.stringify({ type: '10', html: '<p>gecko</p>', contentText: 'gecko', attachments: [] })
cloud.control.createNote({ userId, note: { type: '10', noteName: '壁虎' }, content: { content } })
cloud.shelf.saveBook(userId, { name: '合同.docx', fileUrl: 'a.docx', status: 0, sourceFrom: '1' })

function newTool(env: NodeJS.ProcessEnv = {}): CliTool {
  const tool = new CliTool(cloud.url, env)
  onTestFinished(() => tool.remove())
  return tool
}
const logIn = (tool: CliTool, mobile: string) => tool.run('--username', mobile, '--password', PASSWORD)
const api = (tool: CliTool) => new OutsideTool(() => tool.port)
const names = async (tool: CliTool) =>
  (await api(tool).ask<OpenModelNoteItem[]>('/open-model-note/list')).map(({ name }) => name)
/** The cloud ends every login that the tool's installation has. */
function endLogins(ofUser: string): void {
  for (const { userToken } of cloud.accounts.loginsOf(ofUser)) cloud.control.outdate({ userToken, how: 'login' })
}

test('a password login leaves a daemon that syncs, serves outside tools and keeps the password to itself', async () => {
  const tool = newTool()
  expect(await tool.run('--login-status')).toEqual({ code: 0, out: '未登录', err: '' })
  expect(await logIn(tool, FIRST)).toMatchObject({ code: 0, out: expect.stringContaining('后台服务已启动') as string })
  expect(await tool.run('--login-status')).toEqual({ code: 0, out: '已登录', err: '' })
  await expect.poll(() => names(tool)).toEqual(['壁虎'])

  expect(await api(tool).call('/note/getDetail', { noteId: '1' })).toMatchObject({ code: 401 })
  const [pid] = tool.daemons()
  const traces = ['cmdline', 'environ'].map((name) => readFileSync(`/proc/${pid}/${name}`, 'utf8'))
  const { token } = cloud.control.logIn({ userId })
  for (const file of readdirSync(tool.folder, { recursive: true, withFileTypes: true }))
    if (file.isFile()) traces.push(readFileSync(join(file.parentPath, file.name), 'latin1'))
  const secrets = [
    PASSWORD,
    token,
    ...cloud.accounts.loginsOf(userId).flatMap((one) => [one.userToken, one.refreshToken]),
  ]
  expect(secrets.filter((secret) => traces.some((trace) => trace.includes(secret)))).toEqual([])

  const documents = async () =>
    (await api(tool).ask<{ documents: { localId: string }[] }>('/open-model-office/list')).documents
  await expect.poll(documents).toHaveLength(1)
  await api(tool).ask('/open-model-office/document/delete', (await documents())[0])
  await expect.poll(() => cloud.control.state({ userId })['books']).toMatchObject([{ status: 1 }])
})

test('a running daemon answers in words and exit codes, whatever else it is sent', async () => {
  const tool = newTool()
  await logIn(tool, FIRST)
  /** A request of so many bytes, with its line feed. */
  const sized = (bytes: number) => `${JSON.stringify({ args: ['x'.repeat(bytes - 14)] })}\n`
  for (const [request, message] of [
    ['{\n', 'CLI 命令无法解析。'],
    ['null\n', 'CLI 命令无法解析。'],
    ['[]\n', 'CLI 命令格式不正确。'],
    ['{"args":["--stop",1]}\n', 'CLI 命令格式不正确。'],
    [sized(65_536), '无法识别的 CLI 参数'],
    [sized(65_537), 'CLI 命令数据过大。'],
    ['x'.repeat(70_000), 'CLI 命令数据过大。'],
    ['{"args":[]}\n{"args":["--stop"]}\n', RUNNING],
  ] as const)
    expect((await tool.send(request)).split('\n'), request.slice(0, 30)).toEqual([expect.stringContaining(message), ''])
  tool.connect().end('{"args":[]}\n').destroy()

  for (const [args, code, message] of [
    [[], 0, RUNNING],
    [['--bogus'], 1, '不支持的 CLI 命令：--bogus。请运行 strivo-cli --help。'],
    [['--login-status', '--stop'], 1, '--login-status 不能与其他参数同时使用。'],
    [['--upload-logs'], 0, 'CLI 日志已提交成功。'],
  ] as const)
    expect(await tool.run(...args)).toEqual({ code, out: code ? '' : message, err: code ? message : '' })
  expect(readdirSync(tool.temp).filter((name) => name.includes('feedback'))).toEqual([])
  expect(cloud.control.state({ userId })['feedback']).toMatchObject([{ feedback: { type: '产品故障', userId } }])

  expect(await tool.run('--stop')).toMatchObject({ code: 0, out: 'Strivo CLI 已停止。' })
  await expect.poll(() => tool.daemons()).toEqual([])
  expect(await tool.run('--stop')).toMatchObject({ code: 0, out: 'Strivo CLI 当前没有运行。' })
  expect(await tool.run('--logout')).toMatchObject({ code: 0, out: 'CLI 登录缓存已清除。' })
  expect(await tool.run('--login-status')).toMatchObject({ out: '未登录' })
})

test('started many times beside what a crash has left, there is one daemon', async () => {
  const tool = newTool()
  await logIn(tool, FIRST)
  process.kill(tool.daemons()[0] ?? 0, 'SIGKILL')
  const starts = await Promise.all(Array.from({ length: 5 }, () => tool.run()))
  expect(starts.map(({ code }) => code)).toEqual([0, 0, 0, 0, 0])
  await expect.poll(() => tool.daemons()).toHaveLength(1)
  expect(tool.logged('Core 状态：running')).toBe(2)

  // another terminal may have another temporary folder
  const elsewhere = newTool({ HOME: tool.home, APPDATA: tool.home })
  expect((await elsewhere.run()).out).toBe(RUNNING)
  await expect.poll(() => tool.daemons()).toHaveLength(1)
  expect(tool.logged('Core 状态：running')).toBe(2)
})

test('another port, another account and a logout each bring a successor', async () => {
  const tool = newTool()
  const taken = createServer().listen(tool.firstPort, '127.0.0.1')
  onTestFinished(() => void taken.close())
  await logIn(tool, FIRST)
  expect(tool.port).toBeGreaterThan(tool.firstPort)
  const port = tool.port + 50
  expect(await tool.run('--port', String(port))).toMatchObject({ out: 'CLI 运行配置已更新，后台服务正在重启。' })
  expect(await tool.run()).toMatchObject({ out: RUNNING })
  expect(tool.port).toBeGreaterThanOrEqual(port)
  expect(await tool.run('--port', String(port))).toMatchObject({ out: 'Strivo CLI 已在后台运行，当前配置无需更新。' })

  expect(await tool.run('--username', SECOND, '--password', 'wrong-1')).toMatchObject({
    code: 1,
    err: '账号或密码错误',
  })
  expect(await logIn(tool, SECOND)).toMatchObject({ out: 'CLI 登录已完成，正在应用新的账号或运行配置。' })
  await expect.poll(() => names(tool).catch(() => undefined)).toEqual([])
  expect(tool.port).toBeGreaterThanOrEqual(port)

  const loggedOut = { out: 'CLI 登录已退出，正在重新打开登录页面。' }
  expect(await tool.run('--logout')).toMatchObject(loggedOut)
  expect(await logIn(tool, FIRST)).toMatchObject({ out: 'CLI 登录已完成，正在应用新的账号或运行配置。' })
  expect(await tool.run('--logout')).toMatchObject(loggedOut)
  expect(await tool.run('--login')).toMatchObject({ out: expect.stringContaining('打开登录页面') as string })
})

test('after a logout the next start gives the link; a logout whose terminal has gone does not end the login', async () => {
  const tool = newTool({ PATH: '' })
  await logIn(tool, FIRST)
  await tool.run('--logout')
  await expect.poll(() => tool.logged('未检测到有效登录会话')).toBe(1)
  expect((await tool.run()).out).toContain('strivo-cli-remote-login:end')

  const abandoned = tool.connect()
  abandoned.write('{"args":["--logout"]}\n')
  await tool.send('{"args":["--help"]}\n') // answered once the one before it has been read
  abandoned.destroy()
  cloud.control.useCliLink({ userId })
  await expect.poll(() => tool.run('--login-status')).toMatchObject({ out: '已登录' })
  expect(await tool.run()).toMatchObject({ out: RUNNING })
  expect(await tool.run('--login-status')).toMatchObject({ out: '已登录' })
  expect(await tool.run('--login-browser')).toMatchObject({ out: expect.stringContaining('页面已打开') as string })
})

test('a login page tells its address, for a computer without a browser', async () => {
  const tool = newTool({ PATH: '' })
  await logIn(tool, FIRST)
  await tool.run('--logout')
  await expect.poll(() => tool.logged('已签发登录链接')).toBe(1) // which nobody sees
  const { out } = await tool.run('--login-browser')
  const address = /http:\S+/.exec(out)?.[0] ?? ''
  const page = await (await fetch(address)).text()
  expect(page).toContain('获取验证码')
  expect((await tool.run('--login-browser')).out).toContain(address)
  expect((await fetch(new URL('/', address))).status).toBe(403)
  expect(tool.readLog()).not.toContain(new URL(address).pathname)

  const token = /login-token[^\w]+(\w{48})/.exec(page)?.[1] ?? ''
  const post = (path: string, body = {}) => {
    const headers = { 'x-strivo-login-token': token }
    return fetch(new URL(path, address), { method: 'POST', headers, body: JSON.stringify(body) })
  }
  await post('api/login', { account: FIRST, password: PASSWORD })
  await post('api/complete')
  await expect.poll(async () => (await tool.run()).out).toBe(RUNNING)
})

test('a wrong password is no start; the next command gives a link', async () => {
  const tool = newTool()
  expect(await tool.run('--username', FIRST, '--password', 'wrong-1')).toMatchObject({
    code: 1,
    err: expect.stringContaining('账号或密码错误') as string,
  })
  expect((await tool.run()).out).toContain('strivo-cli-remote-login:start')
})

test('two terminals that start it at once show one link', async () => {
  const tool = newTool()
  const turn = takeLock(join(tool.folder, 'start.lock'))
  const both = Promise.all([tool.run(), tool.run()])
  const waiting = () =>
    tool.daemons().filter((pid) => {
      const files = readdirSync(`/proc/${pid}/fd`).map((name) => `/proc/${pid}/fd/${name}`)
      return files.some((file) => existsSync(file) && readlinkSync(file).endsWith('start.lock'))
    })
  await expect.poll(waiting).toHaveLength(2)
  turn?.release()
  const [one, other] = await both
  expect(one.out).toContain('strivo-cli-remote-login:end')
  expect(other).toEqual(one)
})

test('a terminal that meets the daemon of another one before its link shows that link too', async () => {
  const tool = newTool()
  const held = Promise.withResolvers<void>()
  cloud.control.clearRequests()
  cloud.control.fault({ path: 'getCliLoginUrl', until: held.promise })
  const first = tool.run()
  await expect.poll(() => cloud.control.requests({ path: 'getCliLoginUrl' })).toHaveLength(1)
  const second = tool.send('{"args":[]}\n')
  await tool.send('{"args":["--help"]}\n') // answered once the one before it has been read
  held.resolve()
  expect(JSON.parse(await second)).toEqual({ ok: true, message: (await first).out })
})

test('a link signs in, switches the account and changes permissions', async () => {
  const tool = newTool()
  const { out } = await tool.run('--login')
  const address = /\]\((http[^)]+)\)/.exec(out)?.[1] ?? ''
  expect(await (await fetch(address)).text()).toContain(`以 ${FIRST} 登录`)
  expect((await tool.run('--login')).out).toBe(out)
  expect((await tool.run('--login-browser')).err).toContain('CLI 远端登录正在进行')

  cloud.control.useCliLink({ userId })
  await expect.poll(() => tool.run('--login-status')).toMatchObject({ out: '已登录' })
  // asked for anew, the link is one of the account, and the core starts
  expect((await tool.run('--settings')).out).not.toBe(out)
  await expect.poll(() => names(tool).catch(() => undefined)).toEqual(['壁虎'])

  const codes = async () => {
    const answers = ['note', 'schedule', 'office'].map((kind) => api(tool).call(`/open-model-${kind}/list`))
    return (await Promise.all(answers)).map(({ code }) => code === 403)
  }
  cloud.control.useCliLink({
    settings: { noteQueryRangeDays: 7, capabilities: { ...ALL, note: false, office: false } },
  })
  await expect.poll(codes).toEqual([true, false, true])
  cloud.control.useCliLink({ settings: { noteQueryRangeDays: 0, capabilities: ALL } })
  await expect.poll(codes).toEqual([false, false, false])

  cloud.control.useCliLink({ userId: otherId })
  await expect.poll(() => tool.logged('远端账号已同步')).toBe(1)
  cloud.control.useCliLink({ isDead: true })
  await expect.poll(() => names(tool).catch(() => undefined)).toEqual([])
})

test('a session that the cloud has ended ends the daemon, but not a login that came later', async () => {
  const tool = newTool()
  await logIn(tool, FIRST)
  const sync = () => api(tool).call('/open-model/sync')
  await expect.poll(() => names(tool)).toEqual(['壁虎'])
  await tool.run('--login')
  cloud.control.useCliLink({ userId: otherId })
  await expect.poll(() => tool.logged('远端账号已同步')).toBe(1)
  endLogins(userId)
  await sync()
  await expect.poll(() => names(tool).catch(() => undefined)).toEqual([])

  endLogins(otherId)
  await sync().catch(() => undefined) // the first sync of the new daemon may notice before
  await expect.poll(() => tool.daemons()).toEqual([])
  expect(await tool.run('--login-status')).toMatchObject({ out: '未登录' })
  expect(readdirSync(join(tool.folder, 'data')).toSorted()).toEqual([userId, otherId].toSorted())
})

test('a sync that hangs ends the daemon and leaves the session', async () => {
  const tool = newTool({ STRIVO_CLI_SYNC_TIMEOUT_MS: '1000' })
  cloud.control.fault({ path: 'getListAllByUserIdPc', silent: true, count: Infinity })
  onTestFinished(() => cloud.control.clearFaults())
  await logIn(tool, FIRST)
  await expect.poll(() => tool.logged('增量同步超时')).toBe(1)
  await expect.poll(() => tool.daemons()).toEqual([])
  expect(await tool.run('--login-status')).toMatchObject({ out: '已登录' })
})
