import { release as systemRelease } from 'node:os'

const OPENCODE_MIN_MACOS_MAJOR = 13
/** The kernel of that macOS. */
const OPENCODE_MIN_DARWIN_MAJOR = 22
export const OPENCODE_UNSUPPORTED_MACOS_MESSAGE = `当前溪溪功能仅支持macOS ${OPENCODE_MIN_MACOS_MAJOR}及以上系统，请升级系统后重试`
/** Not every system has a build of the agent server. */
export const OPENCODE_MISSING_SERVER_MESSAGE = `溪溪暂不支持当前系统（${process.platform} ${process.arch}），其他功能可正常使用`

interface System {
  readonly platform?: string
  readonly release?: string
}

export function isOpencodePlatformSupported({ platform = process.platform, release = systemRelease() }: System = {}) {
  const major = Number(/^\d+/.exec(release.trim())?.[0] ?? 0)
  return platform !== 'darwin' || major === 0 || major >= OPENCODE_MIN_DARWIN_MAJOR
}

export function assertOpencodePlatformSupported(system?: System): void {
  if (!isOpencodePlatformSupported(system)) throw new Error(OPENCODE_UNSUPPORTED_MACOS_MESSAGE)
}
