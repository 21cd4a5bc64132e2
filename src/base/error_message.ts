/** The text of whatever was thrown. */
export const errorMessage = (error: unknown): string => (error instanceof Error ? error.message : String(error))

const FULL = '磁盘空间不足'
/** On Windows both codes also stand for a file that another program has open. */
const REFUSED = '没有权限，或文件正被其他程序使用'
const MISSING = '文件或文件夹不存在'

/** What the core says while the drive with the user's data is away. */
export const NO_DATA_FOLDER = '数据文件夹暂时无法访问'

const SYSTEM_REASONS: Readonly<Record<string, string>> = {
  ENOSPC: FULL,
  EDQUOT: FULL,
  EACCES: REFUSED,
  EPERM: REFUSED,
  EROFS: '这个位置不可写入',
  EBUSY: '文件正被其他程序使用',
  ENOENT: MISSING,
  ENOTDIR: MISSING,
}

/** "ENOENT: no such file or directory, rename '/a' -> '/b'", and what joins it to words before it. */
const SYSTEM_ERROR = /(?<![：:\s])[：:\s]*\b(E[A-Z]{3,}): [^，。；\p{Script=Han}]*?(?:$|, \w+(?: '.*')?)/su

/** What a file's error is to people; empty for others, also for those of a connection, which have no colon. */
export function systemReason(message: string): string {
  if (message.includes(NO_DATA_FOLDER)) return NO_DATA_FOLDER
  return SYSTEM_REASONS[SYSTEM_ERROR.exec(message)?.[1] ?? ''] ?? ''
}

/** The message with what the system says of a file, in English and with inner paths, put as people would. */
export const wordsForPeople = (message: string): string =>
  message.replace(SYSTEM_ERROR, (said: string, code: string, start: number) => {
    const reason = SYSTEM_REASONS[code]
    return reason ? `${start ? '：' : ''}${reason}` : said
  })
