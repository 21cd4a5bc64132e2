/** What no log may show, in one place for all of them. */

export const MASK = '***'

/** Fields whose name ends so hold a secret: `readPwd`, `refreshToken`, `access-code`, `clientSecret` … */
const SECRET_ENDING =
  'password|passwd|pwd|token|secret|access[_-]?code|(?:api|access|secret|private|session|sign)[_-]?key|signature|authorization|cookie'
/** Secrets only when this is the whole name, and not always then: see `isHarmless`. */
const SECRET_NAME = 'key|sign|code'

const SECRET_FIELD = new RegExp(`(?:${SECRET_ENDING})$|^(?:${SECRET_NAME})$`, 'i')
/** In JSON text, also where it stands quoted inside another text. */
const SECRET_JSON = new RegExp(
  String.raw`((?:${SECRET_ENDING}|(?<![\w-])(?:${SECRET_NAME}))(\\*)"\s*:\s*)(?:\2"([\s\S]*?)(?:(?<!\\)\2"|$)|-?\d+)`,
  'gi',
)
/** In objects as the console shows them. */
const SECRET_SHOWN = new RegExp(
  String.raw`((?:${SECRET_ENDING}|(?<![\w-])(?:${SECRET_NAME}))'?: )(['"\x60])([\s\S]*?)(?:(?<!\\)\2|$)`,
  'gi',
)
/** In addresses and forms, also where they are escaped inside another address. */
const SECRET_PAIR = new RegExp(
  String.raw`((?:${SECRET_ENDING}|(?:(?<![\w-])|(?<=%3F|%26))(?:${SECRET_NAME}))(?:=|%3D))((?:(?!%26)[^&\s"'#\\])+)`,
  'gi',
)
const SECRET_HEADER = /\b(authorization\s*:\s*|bearer\s+)[^\s"'\\,][^"'\\,\r\n]*/gi
/** An address that opens an object to whoever holds it. */
const PRESIGNED = /(https?:\/\/[^\s"'?\\]+)\?[^\s"'\\]*?(?:signature|x-amz-|accesskeyid)[^\s"'\\]*/gi
const ADDRESS_LOGIN = /:\/\/[^\s/"'@\\]+@/g
const BASE64_RUN = /[\w+/-]{300,}={0,2}/g

/** The last words of fields that hold no words of the user: ids, times, codes and their like. */
const KNOWN_FIELDS = new Set(
  (
    'id ids uuid sn version time times syntime protime timestamp date day zone code status state type action v2 event flag kind mode ' +
    'source level page index size limit count total order sort seq lang ext istv nonce'
  ).split(' '),
)
const LAST_WORD = /(?:[A-Z]+|[A-Z]?[a-z]+)\d*$/
/** Whatever else stands in such a field may be words after all. */
const KNOWN_VALUE = /^[\w.:,+-]{0,100}$/

/** People name their files, which may stand in any quoted path. */
const QUOTED_PATH = /(["'])((?:[a-z]:)?[\\/][^"'\n]*)(?=\1)/gi
const PLAIN_NAME = /^[\w.@%+~:-]*$/
const PROGRAM_FILE = /\.(?:[cm]?[jt]s|json|log|db|sock|node|exe)$/i
/** In the program's own folder files are named by ids, except for documents. */
const OWN_FOLDER = /[\\/]strivo[\\/]/
const DOCUMENT = /\.(?:epub|mobi|azw3|pdf|docx?|xlsx?|pptx?|txt|md|html?)$/i

const LONGEST_LINE = 16_000

/** The text of a log line without secrets, presigned addresses and Base64 data. */
export function maskText(text: string): string {
  return cut(text, LONGEST_LINE)
    .replace(BASE64_RUN, (run) => cut(run, 20))
    .replace(QUOTED_PATH, (_whole, quote: string, path: string) => quote + maskPath(path))
    .replace(PRESIGNED, `$1?${MASK}`)
    .replace(ADDRESS_LOGIN, `://${MASK}@`)
    .replace(SECRET_HEADER, `$1${MASK}`)
    .replace(SECRET_PAIR, (whole, name: string, value: string) => (isHarmless(name, value) ? whole : `${name}${MASK}`))
    .replace(SECRET_SHOWN, (whole, name: string, quote: string, value: string) =>
      value === '' || isHarmless(name, value) ? whole : `${name}${quote}${MASK}${quote}`,
    )
    .replace(SECRET_JSON, (whole, name: string, escape: string, value: string | undefined) =>
      value === '' || isHarmless(name, value ?? '') ? whole : `${name}${escape}"${MASK}${escape}"`,
    )
}

/**
 * A copy of outside data fit for a log: secret fields masked, and of every text only the length, but for known ids, times
 * and codes. What the user wrote lies encrypted on the disk, so no log may hold it in clear, however short it is.
 */
export function maskValue(value: unknown): unknown {
  return maskField('', value)
}

function maskField(name: string, value: unknown): unknown {
  if (typeof value === 'string') return isKnown(name) && KNOWN_VALUE.test(value) ? value : lengthOf(value)
  if (Array.isArray(value)) return value.map((item) => maskField(name, item))
  if (typeof value !== 'object' || value === null || value instanceof Error) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, field]) => [key, isSecretField(key, field) ? MASK : maskField(key, field)]),
  )
}

const isKnown = (name: string): boolean => KNOWN_FIELDS.has(LAST_WORD.exec(name)?.[0].toLowerCase() ?? '')

const lengthOf = (text: string): string => (text ? `(${text.length} characters)` : '')

/** Keeps the names that the program has given, and of all others length and extension. */
function maskPath(path: string): string {
  const parts = path.split(/([\\/]+)/)
  return parts
    .map((name, place) => {
      const extension = /\.\w{1,5}$/.exec(name)?.[0] ?? ''
      const isOwn = PROGRAM_FILE.test(name) || (OWN_FOLDER.test(path) && !DOCUMENT.test(name))
      const isKept = place % 2 || (PLAIN_NAME.test(name) && (isOwn || !extension || place < parts.length - 1))
      return isKept ? name : `(${name.length - extension.length} characters)${extension}`
    })
    .join('')
}

function isSecretField(name: string, value: unknown): boolean {
  if (value === '' || value === null || value === undefined) return false
  if (/^(?:code|key)$/i.test(name)) return typeof value === 'string' && !isHarmless(name, value)
  return SECRET_FIELD.test(name)
}

/**
 * Answers and errors carry codes such as 200 or "ENOENT" in the field that holds the login code of a request, and many
 * a `key` merely names something.
 */
function isHarmless(name: string, value: string): boolean {
  if (/^key/i.test(name)) return value.length < 16
  return /^code/i.test(name) && (value.length < 4 || /^E[A-Z]{2}[A-Z\d_]*$/.test(value))
}

function cut(text: string, length: number): string {
  return text.length <= length ? text : `${text.slice(0, length)}…(${text.length} characters)`
}
