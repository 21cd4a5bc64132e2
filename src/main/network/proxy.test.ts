import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import type { ProxySetting } from '../../base/core_events.ts'
import { ProxySettings } from './proxy.ts'
import type { Upstream } from '../shell/upstream.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const proxy = (host: string) => ({
  userId: 'u1',
  type: 'Socks',
  host,
  port: '1080',
  username: 'me',
  password: 'secret',
})
let file: string
let ways: (string | undefined)[]
let told: ProxySetting[]
let failure: 'pages' | 'core' | undefined
let settings: ProxySettings

beforeEach(() => {
  const folder = mkdtempSync(join(tmpdir(), 'proxy-'))
  onTestFinished(() => removeFolder(folder))
  file = join(folder, 'proxy_info')
  ways = []
  told = []
  failure = undefined
  settings = new ProxySettings({
    file,
    apply(upstream: Upstream | undefined) {
      if (failure === 'pages' && upstream?.host === 'b') throw new Error('no way')
      ways.push(upstream && `${upstream.type} ${upstream.host}:${upstream.port}`)
    },
    tellCore(info) {
      if (failure === 'core') throw new Error('no core')
      told.push(info)
    },
  })
})

test('a setting is stored without its password, used by pages and core, and removed again', async () => {
  await settings.saveProxy(proxy('a'))
  expect(readFileSync(file, 'utf8')).toContain('"host":"a"')
  expect(readFileSync(file, 'utf8')).not.toContain('secret')
  expect(await settings.loadProxy()).toEqual(proxy('a'))
  await settings.deleteProxy()
  expect(await settings.loadProxy()).toBeUndefined()
  expect(ways).toEqual(['socks a:1080', undefined])
  expect(told).toEqual([proxy('a'), { userId: '', type: 'none', host: '', port: '', username: '', password: '' }])
})

test('a file from an older version, with its password in clear, still counts', async () => {
  writeFileSync(file, JSON.stringify(proxy('a')))
  await settings.setWindowProxy()
  expect(await settings.loadProxy()).toEqual(proxy('a'))
  expect(ways).toEqual(['socks a:1080'])
})

test.each(['pages', 'core'] as const)('when the %s cannot follow, everything stays as it was', async (place) => {
  await settings.saveProxy(proxy('a'))
  failure = place
  await expect(settings.saveProxy(proxy('b'))).rejects.toThrow(/^no /)
  expect(await settings.loadProxy()).toEqual(proxy('a'))
  expect(ways.at(-1)).toBe('socks a:1080')
  expect(told).toHaveLength(1)
  failure = undefined
  await settings.saveProxy(proxy('c'))
  expect(ways.at(-1)).toBe('socks c:1080')
})

test('a test lasts until it is restored, or until a setting is saved, which stays', async () => {
  await settings.saveProxy(proxy('a'))
  const [first, second] = await Promise.allSettled([settings.testProxy(proxy('b')), settings.testProxy(proxy('c'))])
  expect(second).toMatchObject({ reason: { message: 'proxy test already in progress' } })
  const id = first.status === 'fulfilled' ? first.value : ''
  expect(await settings.restoreProxyAfterTest('another')).toBe(false)
  expect(ways.at(-1)).toBe('socks b:1080')
  expect(await settings.restoreProxyAfterTest(id)).toBe(true)
  expect(ways.at(-1)).toBe('socks a:1080')

  const next = await settings.testProxy(proxy('b'))
  await settings.saveProxy(proxy('c'))
  expect(await settings.restoreProxyAfterTest(next)).toBe(false)
  expect(ways.at(-1)).toBe('socks c:1080')
  expect(told.map(({ host }) => host)).toEqual(['a', 'c'])
})
