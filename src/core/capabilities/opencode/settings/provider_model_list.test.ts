import type { ServerResponse } from 'node:http'
import { expect, test } from 'vitest'
import { serveOnLoopback } from '../../../testing/loopback_server.ts'
import { fetchProviderModels } from './provider_model_list.ts'

test('a provider is asked with the key, and its models with an id are listed', async () => {
  const url = await serveOnLoopback(({ url: id, headers }, response) =>
    response.end(JSON.stringify({ data: [{ id }, {}, { id: '' }, { id: 'b', name: headers.authorization }] })),
  )
  expect(await fetchProviderModels({ baseURL: `${url}/v1///`, apiKey: ' k ' })).toMatchObject({
    success: true,
    models: [
      { id: '/v1/models', name: '/v1/models' },
      { id: 'b', name: 'Bearer k' },
    ],
  })
})

const CHECK = 'Please check Base URL accessibility.'
test.each<[string, (response: ServerResponse) => unknown, number?]>([
  ['wrong key', (response) => response.writeHead(401).end('{"error":{"message":"wrong key"}}')],
  ['太快了', (response) => response.writeHead(429).end('{"msg":"太快了"}')],
  ['no such page', (response) => response.writeHead(404).end('no such page')],
  ['HTTP 500', (response) => response.writeHead(500).end()],
  [`Connection failed. ${CHECK}`, (response) => response.destroy()],
  [`Connection timeout. ${CHECK}`, () => {}, 200],
  [`Connection timeout. ${CHECK}`, (response) => response.write('{"data":['), 200],
])('the failure "%s"', async (error, answer, timeoutMs) => {
  const baseURL = await serveOnLoopback((_request, response) => void answer(response))
  expect(await fetchProviderModels({ baseURL, apiKey: 'k' }, timeoutMs)).toMatchObject({ success: false, error })
})
