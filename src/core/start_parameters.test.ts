import { mkdtemp } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { ProxyContext } from './platform/runtime/proxy_context.ts'
import { startSecrets } from './platform/runtime/start_secrets.ts'
import { UserContext } from './platform/runtime/user_context.ts'
import { initRuntime, readCommandLine } from './start_parameters.ts'
import { removeFolder } from '../../dev/testing/remove_folder.ts'

const folder = await mkdtemp(join(tmpdir(), 'core-start-'))
const root = join(folder, 'cache')
beforeEach(() => void vi.stubEnv('APPDATA', folder))
afterAll(() => removeFolder(folder))

const SECRETS = {
  token: 't',
  secret: 's',
  userToken: 'u',
  refreshToken: 'r',
  sessionToken: '',
  signSecret: '',
  proxyPassword: 'p',
}

test.each<[string, string[], Partial<UserContext>, string]>([
  [
    'a user with a port',
    ['--port', '46590', '--user', 'u1', root, 'abc', '', 'jmq-pc_abc'],
    { port: 46590, cachePath: join(root, 'data/u1'), booksPath: join(root, 'books/u1'), jmqSN: 'jmq-pc_abc' },
    join(root, 'log'),
  ],
  ['a serial that is ours already', ['--user', 'u1', root, 'gad-tn7'], { jmqSN: 'gad-tn7' }, join(root, 'log')],
  ['any other serial', ['--user', 'u1', root, 'abc'], { jmqSN: 'jmq-pc_abc' }, join(root, 'log')],
  [
    'a cache folder that is no absolute path',
    ['--user', 'u1', 'cache', 'abc'],
    { cachePath: join(folder, 'strivo/data/u1') },
    join(folder, 'strivo/log'),
  ],
  ['nobody', [], { port: 46508, userId: '', cachePath: join(folder, 'strivo/data') }, join(folder, 'strivo/logs')],
])('starts for %s', (_case, args, expected, logFolder) => {
  const context = new UserContext()
  expect(initRuntime(readCommandLine(args), SECRETS, context)).toBe(logFolder)
  expect(context).toMatchObject(expected)
})

test('a user id that is no plain name touches no folder', () => {
  expect(() => initRuntime(readCommandLine(['--user', '../u2', root, 'abc']), SECRETS, new UserContext())).toThrow(
    'a session needs a user id',
  )
})

test('the proxy takes its password from the secrets, and the secrets leave the environment', () => {
  vi.stubEnv('CORE_LOGIN_TOKEN', 'token-1')
  vi.stubEnv('CORE_PROXY_PASSWORD', 'password-1')
  expect(startSecrets()).toMatchObject({ token: 'token-1', proxyPassword: 'password-1' })
  expect(Object.keys(process.env).filter((name) => name.startsWith('CORE_'))).toEqual([])
  initRuntime(readCommandLine(['--proxy', 'http', 'proxy.local', '8080', 'me']), startSecrets(), new UserContext())
  expect(ProxyContext.getInstance()).toEqual({
    type: 'http',
    host: 'proxy.local',
    port: '8080',
    username: 'me',
    password: 'password-1',
  })
})
