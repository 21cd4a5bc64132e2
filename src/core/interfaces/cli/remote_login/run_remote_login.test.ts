import { expect, test } from 'vitest'
import type { CliSession } from '../cli_session.ts'
import { CliRemoteRequestError } from '../user_service/remote_request_error.ts'
import { type CliRemoteLoginOptions, runCliRemoteLogin } from './run_remote_login.ts'

const START = 1_000_000
const TICKET = { pollKey: 'k', sn: 'sn-1', expireAt: START + 7000, url: 'https://x.example/l' }
const LOGIN = { sn: 'sn-1', userToken: 'ut', refreshToken: 'rt', token: 'at' }
const SESSION: CliSession = { userId: 'u1', token: 't', secret: '', sn: 'sn-1', userToken: 'old', refreshToken: 'r' }
const SETTINGS = { noteQueryRangeDays: 30, capabilities: { note: true, schedule: false, office: true } }
const snapshot = (change: object = {}) => JSON.stringify({ version: 1, ...SETTINGS, ...change })

interface Story {
  readonly session?: CliSession
  readonly stableSn?: string
  readonly ticket?: object
  readonly results?: readonly object[]
  readonly statuses?: readonly object[]
  readonly qr?: string
}

/** Plays one run against answers that are given in advance; the last one repeats. */
async function play({ session, stableSn, ticket, results = [{ status: 0 }], statuses = [], qr }: Story) {
  const seen = { logs: [] as string[], done: [] as unknown[], waits: [] as number[] }
  const [logins, states] = [[...results], [...statuses]]
  const next = (answers: object[]) => Promise.resolve((answers.length > 1 ? answers.shift() : answers[0]) as never)
  let now = START
  const log = (text: string) => void seen.logs.push(text.replace('[CLI 远端登录] ', ''))
  const done =
    (what: string) =>
    (...values: unknown[]) =>
      Promise.resolve(void seen.done.push([what, ...values]))
  const options: CliRemoteLoginOptions = {
    requestLoginUrl: (fields) => Promise.resolve({ ...TICKET, ...fields, ...ticket }),
    requestWebTempToken: (_fields, userToken) =>
      userToken === 'old'
        ? Promise.reject(new CliRemoteRequestError({ endpoint: 'x', serviceCode: '406' }))
        : Promise.resolve({ ...TICKET, token: 'w', ...ticket }),
    refreshUserToken: () => Promise.resolve(' new '),
    requestLoginResult: () => next(logins),
    requestLoginStatus: () => next(states),
    requestUserProfile: (userId) => Promise.resolve({ userId, loginMobile: ' 13800000001 ', userName: ' ' }),
    initialSession: session ?? null,
    loadStableSn: () => stableSn ?? null,
    saveStableSn: done('sn'),
    saveSession: done('session'),
    saveRefreshedSession: done('refreshed'),
    saveSettings: done('settings'),
    print: () => void seen.done.push(['print']),
    createQrDataUrl: () => Promise.resolve(qr ?? 'data:image/png;base64,AA'),
    wait: (ms) => {
      seen.waits.push(ms)
      now += ms
      return Promise.resolve()
    },
    shouldStop: () => false,
    now: () => now,
    logger: { info: log, warn: log, error: log },
  }
  return { isSignedIn: await runCliRemoteLogin(options), ...seen }
}

test('a first login stores the serial, the session and every change of settings, until the link expires', async () => {
  const waiting = { userChange: false, loginUserId: 'u1' }
  const run = await play({
    results: [{ status: 0 }, { status: 2, userId: ' u1 ', ...LOGIN }],
    statuses: [
      { ...waiting, cliSettings: snapshot() },
      { ...waiting, cliSettings: snapshot() },
    ],
  })
  const session = { userId: 'u1', secret: '', ...LOGIN, account: '13800000001' }
  expect(run.done).toEqual([['sn', 'sn-1'], ['print'], ['session', session], ['settings', 'u1', SETTINGS]])
  expect([run.isSignedIn, run.waits, run.logs.at(-1)]).toEqual([
    true,
    [3000, 3000, 1000],
    '登录链接已到期，远端同步结束',
  ])
})

test('with a session the outdated token is renewed first, and another account takes its place', async () => {
  const run = await play({
    session: SESSION,
    statuses: [
      { userChange: true, loginUserId: 'u2', ...LOGIN },
      { userChange: false, loginUserId: 'u2' },
    ],
  })
  const names = run.done.map((one) => (one as unknown[])[0])
  expect(names).toEqual(['refreshed', 'print', 'session'])
  expect(run.done[0]).toEqual(['refreshed', { ...SESSION, userToken: 'new' }])
  expect(run.done[2]).toMatchObject(['session', { userId: 'u2', userToken: 'ut' }])
  expect(run.isSignedIn).toBe(true)
})

const ours = { userChange: false, loginUserId: 'u1' }
const NO_SETTINGS = '远端设置快照无效，已停止本次同步'
test.each<[string, Story, string]>([
  [
    'a ticket that has expired',
    { ticket: { expireAt: START } },
    '登录链接响应无效：expireAt 已过期；字段类型：pollKey=string，sn=string，expireAt=number，url=string；未输出登录信息',
  ],
  [
    'a time as text',
    { ticket: { expireAt: '9', url: null } },
    '登录链接响应无效：url 为空或类型错误；字段类型：pollKey=string，sn=string，expireAt=string，url=null；未输出登录信息',
  ],
  ['another serial', { stableSn: 'sn-0', ticket: { sn: 'sn-1' } }, '普通登录地址返回的 SN 与本机身份不一致'],
  ['no picture', { qr: 'data:image/svg+xml,' }, '二维码生成失败，未输出部分登录信息'],
  ['a dead link', { results: [{ status: -1 }] }, '登录链接已失效'],
  ['a status unheard of', { results: [{ status: 7 }] }, '登录结果状态无法识别'],
  ['half a login', { results: [{ status: 2, userId: 'u1', sn: 's' }] }, '登录成功结果缺少完整会话字段'],
  ['a foreign account', { session: SESSION, statuses: [{ ...ours, loginUserId: 'u9' }] }, '状态响应账号归属不一致'],
  ['settings as an object', { session: SESSION, statuses: [{ ...ours, cliSettings: SETTINGS }] }, NO_SETTINGS],
  [
    'settings of 60 days',
    { session: SESSION, statuses: [{ ...ours, cliSettings: snapshot({ noteQueryRangeDays: 60 }) }] },
    NO_SETTINGS,
  ],
  [
    'settings with more',
    { session: SESSION, statuses: [{ ...ours, cliSettings: snapshot({ book: true }) }] },
    NO_SETTINGS,
  ],
])('%s ends the run', async (_case, story, line) => {
  const { isSignedIn, logs, done } = await play(story)
  expect([isSignedIn, logs.at(-1)]).toEqual([false, line])
  expect(done.filter((one) => /session|settings/.test(String((one as unknown[])[0])))).toEqual([])
})
