import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WAIT_MS } from '../../../../dev/time_limits.ts'
import { NoteHistoryRemoteImageLoader } from './remote_image_loader.ts'

const PNG = Buffer.from('\x89PNG\r\n\x1a\nrest', 'latin1')
/** Each path answers in its own way; "/2" is a redirect that two more follow. */
const server = createServer((request, response) => {
  const path = request.url ?? ''
  const left = Number(path.slice(1))
  if (left > 0) response.writeHead(302, { Location: left > 1 ? `/${left - 1}` : '/good' }).end()
  else if (path === '/away') response.writeHead(302, { Location: 'ftp://host/a.png' }).end()
  else if (path === '/api') response.writeHead(302, { Location: '/open-model-note/file/create' }).end()
  else if (path === '/large') response.write(Buffer.concat([PNG, Buffer.alloc(200)]))
  else if (path === '/text') response.writeHead(200, { 'Content-Type': 'image/png' }).end('<svg/>')
  else if (path === '/liar') response.writeHead(200, { 'Content-Type': 'image/jpeg' }).end(PNG)
  else if (path === '/good') response.writeHead(200, { 'Content-Type': 'application/octet-stream' }).end(PNG)
  else if (path === '/gone') response.writeHead(404).end(PNG)
  // Everything else is left without an answer.
})
let origin = ''
const loader = new NoteHistoryRemoteImageLoader({ timeoutMs: WAIT_MS, maxBytes: 100 })

beforeAll(async () => {
  await once(server.listen(0, '127.0.0.1'), 'listening')
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

test('a picture comes after three redirects, whatever type the server gives it', async () => {
  const image = await loader.load(`${origin}/3`)
  expect(image).toEqual({ bytes: PNG, contentType: 'image/png', finalUrl: `${origin}/good` })
})

test.each([
  ['/4', '远程图片重定向次数超限'],
  ['/away', '远程图片重定向协议或凭据非法'],
  ['/api', '远程图片重定向协议或凭据非法'],
  ['/large', '远程图片超过大小限制'],
  ['/text', '远程图片内容无法识别'],
  ['/liar', '远程图片内容与响应类型不匹配'],
  ['/gone', '远程图片响应失败'],
])('%s is no picture', async (path, message) => {
  await expect(loader.load(origin + path)).rejects.toThrow(message)
})

test('a server that says nothing is not waited for', async () => {
  const impatient = new NoteHistoryRemoteImageLoader({ timeoutMs: 50 })
  await expect(impatient.load(`${origin}/silent`)).rejects.toThrow('远程图片请求失败或超时')
})
