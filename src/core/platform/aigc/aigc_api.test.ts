import { expect, test, vi } from 'vitest'
import config from '../../../base/config.ts'
import { CloudClient, type UploadAnswer } from '../http/core_http_client.ts'
import { AIGCApi } from './aigc_api.ts'

const client = new CloudClient()
const post = vi.spyOn(client, 'post').mockResolvedValue({ status: 200, headers: {}, data: { code: 601001 } })
const upload = vi.spyOn(client, 'requestData')
const api = new AIGCApi(client)
const note = { userId: 'u1', noteId: 'n1' }
const stored: UploadAnswer = { code: 0, response: '{"code":200}', data: { code: 200 } }

test('recognition names the desktop unless told otherwise, and a failed question is an answer', async () => {
  await api.getOcrResult('AAAA', 'u1')
  expect(post).toHaveBeenLastCalledWith(config.URL_COMMON.getOcrResult, {
    imageBase64: 'AAAA',
    userId: 'u1',
    appKey: 'gad-tn',
  })
  const question = { ...note, module: 'quickLook' }
  expect(await api.getModuleTaskByNoteId(question)).toEqual({ code: 0, params: question, data: { code: 601001 } })
  post.mockRejectedValueOnce(new Error('offline'))
  expect(await api.getModuleTaskByNoteId(question)).toEqual({ code: -1 })
})

test('uploads send their file first, pass the answer on where callers read it, and never fail', async () => {
  const params = { file: '/tmp/text.json', cid: 'c1', ...note, module: 'summary' }
  upload.mockResolvedValueOnce(stored)
  expect(await api.generateNoteAigcByModule(params)).toEqual({ ...stored, params })
  const [url, fields] = upload.mock.lastCall ?? []
  expect(url).toBe(config.URL_NOTE.generateNoteAigcByModule)
  expect(Object.entries(fields ?? {})).toEqual(
    Object.entries({ file: { path: '/tmp/text.json' }, cid: 'c1', ...note, module: 'summary', type: 2 }),
  )
  upload.mockResolvedValueOnce(stored)
  const summary = { filepath: '/tmp/aigc.json', ...note, createTime: 5 }
  expect(await api.synNoteAigc(summary)).toEqual({ code: 0, response: stored.response, params: summary })
  upload.mockResolvedValueOnce({ code: -1, statusCode: 500 })
  expect(await api.synNoteAigc(summary)).toEqual({ code: -1 })
})
