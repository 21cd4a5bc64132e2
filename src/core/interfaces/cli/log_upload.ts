/** Packs the tool's logs, uploads the archive, and names it in a feedback to the maker. */
import { createHash, randomBytes } from 'node:crypto'
import { constants, createWriteStream } from 'node:fs'
import { lstat, mkdtemp, open, readdir, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { ZipFile } from 'yazl'
import config from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { LOG_UPLOAD_USER_ID } from '../../../base/settings.ts'
import { putFile } from '../../platform/http/file_transfer.ts'
import { type CliLogger, cliLog } from './cli_log.ts'
import { type CliSession, loadCliSession } from './cli_session.ts'
import type { CliDaemonControlMessage } from './daemon_control.ts'
import { resolveCliLogDirectory } from './log_folder.ts'
import { type FormFields, REQUEST_TIMEOUT_MS, requestLogin } from './user_service/form_post.ts'
import { sanitizeDiagnosticMessage } from './user_service/remote_request_error.ts'
import { STRIVO_CLI_VERSION } from './version.ts'

const FEEDBACK_UPLOAD_DIRECTORY = 'attachment'
const FEEDBACK_UPLOAD_EXPIRATION_SECONDS = 86_400
/** The user service gets its other forms without the blank. */
const FORM_TYPE = 'application/x-www-form-urlencoded; charset=utf-8;'
const CLI_LOG_FILE_PATTERN = /\.log(?:\.\d+)?$/

/** What the user and the log are told when a stage fails; the user is also asked to try again. */
const STAGE_FAILURES = {
  collect: 'CLI 日志读取失败',
  archive: 'CLI 日志压缩失败',
  presign: 'CLI 日志预上传失败',
  put: 'CLI 日志文件上传失败',
  feedback: 'CLI 日志反馈提交失败',
} as const

interface CliLogFeedbackUploadDependencies {
  readonly session: CliSession | null
  readonly logFolder: string
  readonly tempFolder: string
  readonly logger: CliLogger
}

export const createCliLogFeedbackUploadDependencies = async (): Promise<CliLogFeedbackUploadDependencies> => ({
  session: await loadCliSession(),
  logFolder: resolveCliLogDirectory(),
  tempFolder: tmpdir(),
  logger: cliLog,
})

/** Never fails, and leaves no file behind. */
export async function uploadCliLogFeedback({
  session,
  logFolder,
  tempFolder,
  logger,
}: CliLogFeedbackUploadDependencies): Promise<CliDaemonControlMessage> {
  if (!session) return { ok: false, message: '当前 CLI 未登录，请重新登录后再上传日志。' }
  let stage: keyof typeof STAGE_FAILURES = 'collect'
  let folder: string | undefined
  const failed = (level: 'warn' | 'error', reason = '') => {
    logger[level](`${STAGE_FAILURES[stage]}${reason}`)
    return { ok: false, message: `${STAGE_FAILURES[stage]}，请稍后重试。` }
  }
  try {
    const files = await collectCliLogFiles(logFolder)
    if (!files.length) return { ok: false, message: '没有可上传的 CLI 日志。' }
    folder = await mkdtemp(join(tempFolder, 'strivo-cli-feedback-'))
    const objectName = `${createHash('md5').update(randomBytes(32)).digest('hex')}.zip`
    const archive = join(folder, objectName)

    stage = 'archive'
    await createCliLogArchive(files, archive)
    const { size } = await stat(archive)

    stage = 'presign'
    const url = await requestUploadUrl(session, objectName, size)
    if (!url) return failed('warn')

    stage = 'put'
    const { status } = await putFile(url, archive, { idleTimeoutMs: REQUEST_TIMEOUT_MS })
    if (status < 200 || status >= 300) return failed('warn')

    stage = 'feedback'
    if (!(await submitFeedback(session, objectName))) return failed('warn')
    logger.info('CLI 日志反馈提交成功')
    return { ok: true, message: 'CLI 日志已提交成功。' }
  } catch (error) {
    return failed('error', `：${sanitizeDiagnosticMessage(errorMessage(error))}`)
  } finally {
    if (folder) await rm(folder, { recursive: true, force: true }).catch(() => logger.warn('CLI 日志临时文件清理失败'))
  }
}

/** Sorted by name; a missing folder holds none. */
async function collectCliLogFiles(folder: string): Promise<string[]> {
  const entries = await readdir(folder, { withFileTypes: true }).catch((error: unknown) => {
    if (fieldsOf(error)['code'] === 'ENOENT') return []
    throw error
  })
  return entries
    .filter((entry) => entry.isFile() && CLI_LOG_FILE_PATTERN.test(entry.name))
    .map(({ name }) => name)
    .toSorted((a, b) => a.localeCompare(b))
    .map((name) => join(folder, name))
}

async function createCliLogArchive(files: readonly string[], target: string): Promise<void> {
  const archive = new ZipFile()
  let isEmpty = true
  for (const file of files) {
    const content = await readCliLogSnapshot(file)
    if (!content) continue
    archive.addBuffer(content, basename(file))
    isEmpty = false
  }
  if (isEmpty) throw new Error('没有可压缩的 CLI 日志')
  archive.end()
  await pipeline(archive.outputStream, createWriteStream(target))
}

/** The file as it is at this moment; nothing when something else has taken its place since it was listed. */
async function readCliLogSnapshot(path: string): Promise<Buffer | undefined> {
  try {
    const file = await open(path, constants.O_RDONLY | (constants.O_NOFOLLOW ?? 0))
    try {
      const [opened, named] = [await file.stat(), await lstat(path)]
      const isSame = opened.dev === named.dev && opened.ino === named.ino
      return opened.isFile() && named.isFile() && isSame ? await file.readFile() : undefined
    } finally {
      await file.close()
    }
  } catch (error) {
    if (['ENOENT', 'ELOOP', 'ENOTDIR'].includes(String(fieldsOf(error)['code']))) return undefined
    throw error
  }
}

async function requestUploadUrl(session: CliSession, objectName: string, size: number): Promise<string | undefined> {
  const endpoint = config.URL_COMMON.get_upload_url
  const answer = await postSignedForm(endpoint, session, {
    userId: LOG_UPLOAD_USER_ID,
    dir: FEEDBACK_UPLOAD_DIRECTORY,
    objectName,
    size: String(size),
    expiration: String(FEEDBACK_UPLOAD_EXPIRATION_SECONDS),
    increment: '0',
  })
  const { url } = fieldsOf(answer?.['data'])
  if (typeof url !== 'string' || !url) return undefined
  // a cloud that speaks https hands out its storage's addresses as http
  return endpoint.startsWith('https://') ? url.replace(/^http:\/\//, 'https://') : url
}

async function submitFeedback({ userId, ...session }: CliSession, objectName: string): Promise<boolean> {
  const feedback = {
    userId,
    app_version: STRIVO_CLI_VERSION,
    module: '其他',
    objectName,
    describe: 'Strivo CLI 用户主动上传运行日志',
    logName: objectName,
    type: '产品故障',
  }
  const fields = { feedback: JSON.stringify(feedback), platform: 'strivo_cli' }
  return (await postSignedForm(config.URL_SETTINGS.user_feedback, session, fields)) !== undefined
}

/** The answer, when the service has accepted the call. */
async function postSignedForm(
  url: string,
  credentials: Pick<CliSession, 'token' | 'userToken'>,
  fields: FormFields,
): Promise<Readonly<Record<string, unknown>> | undefined> {
  const { response, data } = await requestLogin(url, fields, credentials, FORM_TYPE)
  const answer = fieldsOf(data)
  return response.status >= 200 && response.status < 300 && answer['code'] === 200 ? answer : undefined
}
