import { mkdir, mkdtemp, readdir, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { fromBufferPromise } from 'yauzl'
import type { Fault } from '../../../../dev/cloud/server/faults.ts'
import { removeFolder } from '../../../../dev/testing/remove_folder.ts'
import { LOG_UPLOAD_USER_ID } from '../../../base/settings.ts'
import { startTestCloud } from '../../testing/test_cloud.ts'

const cloud = await startTestCloud()
afterAll(() => cloud.close())
const { uploadCliLogFeedback } = await import('./log_upload.ts')

async function upload(files: readonly string[], session: typeof cloud.session | null = cloud.session) {
  const root = await mkdtemp(join(tmpdir(), 'log-upload-'))
  const [logFolder, tempFolder] = [join(root, 'log'), join(root, 'temp')]
  await mkdir(tempFolder)
  if (files.length) await mkdir(join(logFolder, 'x.log'), { recursive: true })
  for (const name of files) await writeFile(join(logFolder, name), name)
  if (files.length) await symlink(join(logFolder, 'trace.txt'), join(logFolder, 'link.log'))
  const quiet = () => undefined
  const logger = { info: quiet, warn: quiet, error: quiet }
  const { ok, message } = await uploadCliLogFeedback({ session, logFolder, tempFolder, logger })
  expect(await readdir(tempFolder)).toEqual([])
  await removeFolder(root)
  return [ok, message]
}
const FILES = ['note.log', 'note.1.log', 'network.log.2', 'trace.txt']

test('the logs arrive as one archive, and nothing else does', async () => {
  expect(await upload(FILES)).toEqual([true, 'CLI 日志已提交成功。'])
  const [{ feedback }] = cloud.control.state(cloud.session)['feedback'] as [{ feedback: { objectName: string } }]
  expect(feedback).toMatchObject({ module: '其他', app_version: '1.0.2', logName: feedback.objectName })
  expect(feedback.objectName).toMatch(/^[0-9a-f]{32}\.zip$/)
  const archive = await cloud.objects.read(LOG_UPLOAD_USER_ID, 'attachment', feedback.objectName)
  const names: string[] = []
  for await (const { fileName } of (await fromBufferPromise(archive)).eachEntry()) names.push(String(fileName))
  expect(names).toEqual(['network.log.2', 'note.1.log', 'note.log'])
})

test.each<[string, readonly string[], Fault | undefined, string]>([
  ['no log', [], undefined, '没有可上传的 CLI 日志。'],
  ['only a link to a log', ['trace.txt'], undefined, '没有可上传的 CLI 日志。'],
  ['no address', FILES, { path: 'getUploadUrl', data: { url: '' } }, 'CLI 日志预上传失败，请稍后重试。'],
  ['a cut connection', FILES, { path: 'getUploadUrl', cut: 'before' }, 'CLI 日志预上传失败，请稍后重试。'],
  ['a refusing storage', FILES, { path: '.zip', status: 403 }, 'CLI 日志文件上传失败，请稍后重试。'],
  ['refused feedback', FILES, { path: 'userfeedback/submit', code: 500 }, 'CLI 日志反馈提交失败，请稍后重试。'],
])('%s is told, and leaves nothing behind', async (_case, files, fault, message) => {
  if (fault) cloud.control.fault(fault)
  expect(await upload(files)).toEqual([false, message])
})
