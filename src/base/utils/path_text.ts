/** The path rules of a system as text work, for pages: asking the main process would hold them for each path. */
export interface PathRules {
  /** The parts joined and normalised. */
  join(parts: readonly string[]): string
  basename(path: string, suffix?: string): string
  dirname(path: string): string
  extname(path: string): string
  parse(path: string): ParsedPath
}

interface ParsedPath {
  root: string
  dir: string
  base: string
  ext: string
  name: string
}

export function pathRules(isWindows: boolean): PathRules {
  const separator = isWindows ? '\\' : '/'
  const separators = isWindows ? /[\\/]+/ : /\/+/
  const rootPattern = isWindows ? /^(?:[\\/]{2}[^\\/]+[\\/]+[^\\/]+[\\/]*|[a-zA-Z]:[\\/]*|[\\/]+)/ : /^\/+/
  const ending = isWindows ? /[\\/]+$/ : /\/+$/

  const rootOf = (path: string): string => rootPattern.exec(path)?.[0] ?? ''
  const isAbsolute = (root: string): boolean => root !== '' && !/^[a-zA-Z]:$/.test(root)

  /** "C:\\", "\\server\share\" or "/", written the system's way. */
  function cleanRoot(root: string): string {
    if (!root) return ''
    const isShare = isWindows && /^[\\/]{2}[^\\/]/.test(root)
    const parts = root.split(separators).filter(Boolean)
    const end = isAbsolute(root) ? separator : ''
    return isShare ? `\\\\${parts.join('\\')}\\` : parts.join(separator) + end
  }

  function normalize(path: string): string {
    const root = rootOf(path)
    const rest = path.slice(root.length)
    const kept: string[] = []
    for (const part of rest.split(separators)) {
      if (part === '' || part === '.') continue
      if (part !== '..') kept.push(part)
      else if (kept.length && kept.at(-1) !== '..') kept.pop()
      else if (!isAbsolute(root)) kept.push('..')
    }
    const end = kept.length && ending.test(rest) ? separator : ''
    const whole = cleanRoot(root) + kept.join(separator) + end
    if (whole && whole !== cleanRoot(root)) return whole
    if (isAbsolute(root)) return whole
    return ending.test(rest) ? `${whole}.${separator}` : `${whole}.`
  }

  function parse(path: string): ParsedPath {
    const root = rootOf(path)
    const rest = path.slice(root.length).replace(ending, '')
    const cut = isWindows ? Math.max(rest.lastIndexOf('/'), rest.lastIndexOf('\\')) : rest.lastIndexOf('/')
    const base = rest.slice(cut + 1)
    const dot = base === '..' ? -1 : base.lastIndexOf('.')
    const ext = dot > 0 ? base.slice(dot) : ''
    const dir = root + rest.slice(0, Math.max(cut, 0))
    return { root, dir, base, ext, name: ext ? base.slice(0, dot) : base }
  }

  return {
    join: (parts) => normalize(parts.filter(Boolean).join(separator)),
    basename(path, suffix = '') {
      const { base } = parse(path)
      return suffix && base !== suffix && base.endsWith(suffix) ? base.slice(0, -suffix.length) : base
    },
    dirname: (path) => parse(path).dir || '.',
    extname: (path) => parse(path).ext,
    parse,
  }
}

/** Of this computer, of any system: a second slash would name another one. */
export const isLocalPath = (text: string): boolean => /^(?:\/(?![\\/])|[a-z]:[\\/])/i.test(text)

/** The address of a file, with the signs that an address would read as its own written out. */
export function fileAddress(path: string): string {
  const parts = path.replace(/\\/g, '/').replace(/^\/+/, '').split('/')
  return `file:///${parts.map((part) => encodeURIComponent(part).replace(/%3A/gi, ':')).join('/')}`
}

/** Of a path in Markdown, which may be written as in an address: "/a/%E6%A1%A5.md". */
export function linkedFileAddress(path: string): string {
  try {
    return fileAddress(decodeURIComponent(path))
  } catch {
    return fileAddress(path)
  }
}

/** The path in a file's address, on this computer; a path comes back with plain slashes. Nothing for what cannot be read. */
export function addressPath(address: string): string | undefined {
  if (!/^file:/i.test(address)) return address.replace(/\\/g, '/')
  try {
    const path = decodeURIComponent(address.replace(/^file:/i, '').replace(/[?#].*$/s, ''))
    return path
      .replace(/\\/g, '/')
      .replace(/^\/*/, '/')
      .replace(/^\/(?=[a-z]:)/i, '')
  } catch {
    return undefined
  }
}
