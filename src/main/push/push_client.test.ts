import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import { DAdozClientManager, type PushMessage } from './push_client.ts'
import { normalizeDAdozPushContent, parseDAdozPacket } from './push_packets.ts'

let cloud: RunningCloud
let users: readonly string[]

beforeAll(async () => {
  cloud = await startCloud()
  users = ['13800000001', '13800000002'].map((mobile) => {
    const { userId } = cloud.control.createAccount({ mobile, password: 'secret1' })
    cloud.control.logIn({ userId })
    return userId
  })
})
afterAll(() => cloud.close())

function connect(deviceId: string) {
  const messages: PushMessage[] = []
  const client = new DAdozClientManager({
    dispatchMessage: (message) => messages.push(message),
    receiveBaseUrl: `${cloud.url.replace('http', 'ws')}/ws`,
    reconnectDelayMs: 50,
    deviceId,
  })
  onTestFinished(() => client.stop())
  return { client, messages }
}

test('it binds its user, acknowledges what asks for it, and comes back after a drop', async () => {
  const [user = '', other = ''] = users
  const { client, messages } = connect('d1')
  expect(client.start(' ')).toMatchObject({ status: 'error', lastError: 'missing userId' })
  client.start(user)
  client.start(user)
  await expect.poll(() => client.getStatus()).toMatchObject({ status: 'bound', bound: true })
  expect(client.getStatus()).not.toHaveProperty('lastError')
  expect(cloud.push.devices(user)).toEqual(['d1'])

  cloud.push.send(user, { content: '{"type":2}' })
  cloud.push.send(user, 'plain', false)
  await expect.poll(() => messages.map(({ content }) => content)).toEqual([{ type: 2 }, 'plain'])
  const [first, second] = messages.map(({ messageId }) => messageId)
  await expect.poll(() => [...cloud.push.acknowledged]).toContain(first)
  expect([...cloud.push.acknowledged]).not.toContain(second)

  cloud.push.drop(user)
  await expect.poll(() => client.getStatus().status).toBe('closed')
  await expect.poll(() => client.getStatus().status).toBe('bound')

  client.start(other)
  await expect.poll(() => cloud.push.devices(other)).toEqual(['d1'])
  await expect.poll(() => cloud.push.devices(user)).toEqual([])
})

test('only its own kick sends it offline, until it is told to connect again', async () => {
  const [user = ''] = users
  const { client, messages } = connect('d2')
  client.start(user)
  await expect.poll(() => client.getStatus().status).toBe('bound')
  cloud.push.packetTo(user, 13, { userId: user, deviceId: 'another' })
  cloud.push.send(user, 'still there')
  await expect.poll(() => messages).toHaveLength(1)
  expect(client.getStatus().status).toBe('bound')

  cloud.control.kick({ userId: user })
  await expect.poll(() => client.getStatus().status).toBe('kicked')
  await expect.poll(() => cloud.push.devices(user)).toEqual([])
  await new Promise((resolve) => setTimeout(resolve, 150))
  expect(client.getStatus().status).toBe('kicked')
  client.reconnect()
  await expect.poll(() => client.getStatus().status).toBe('bound')
})

test.each([
  ['JSON text', '{"a":1}', { a: 1 }],
  ['other text', ' abc', ' abc'],
  ['spaces', '  ', ''],
  ['no record', 7, 7],
  ['content', { content: '[1]' }, [1]],
  ['hello', { hello: 'you' }, 'you'],
  ['neither', { x: 1 }, { x: 1 }],
  ['content within content', { content: { content: '{"a":1}', b: 2 } }, { content: { a: 1 }, b: 2 }],
])('the content of a push: %s', (_case, body, content) => {
  expect(normalizeDAdozPushContent({ body })).toEqual(content)
})

test.each(['', 'x', '[]', '{"cmd":"a","sessionId":1}', '{"cmd":15}'])('no packet: %s', (text) => {
  expect(parseDAdozPacket(text)).toBeUndefined()
})
