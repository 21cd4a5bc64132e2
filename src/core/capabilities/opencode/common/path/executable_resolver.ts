import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { toUnpackedTwin } from './runtime_path_resolver.ts'

export const REDIZOZEZA_CLI_PACKAGE_NAME = '@redizozeza-ai/cli'
export const REDIZOZEZA_CLI_ENTRY_SUFFIX = join('node_modules', REDIZOZEZA_CLI_PACKAGE_NAME, 'entry.mjs')

interface System {
  readonly platform?: string
  readonly arch?: string
}

interface EntrySearch extends System {
  readonly roots: readonly string[]
  readonly exists?: (path: string) => boolean
}

/** The agent server's entry script below the first root that has one. */
export function resolveOpencodeExecutable(search: EntrySearch) {
  const { roots, platform = process.platform, arch = process.arch, exists = existsSync } = search
  const entries = roots.map((root) => join(root, REDIZOZEZA_CLI_ENTRY_SUFFIX))
  const paths = [...new Set(entries.flatMap((entry) => [toUnpackedTwin(entry), entry]))]
  const path = paths.find((candidate) => exists(candidate))
  if (!path) return undefined
  return {
    path,
    sourcePackage: REDIZOZEZA_CLI_PACKAGE_NAME,
    expectedPackage: REDIZOZEZA_CLI_PACKAGE_NAME,
    platform,
    arch,
    checkedPaths: paths.slice(0, paths.indexOf(path) + 1),
    usedFallback: false,
  }
}

export function buildMissingOpencodeExecutableMessage({
  platform = process.platform,
  arch = process.arch,
}: System = {}) {
  return `未找到 strivo CLI 入口（platform=${platform}, arch=${arch}）；请确认 ${REDIZOZEZA_CLI_PACKAGE_NAME} 已正确安装并随应用打包`
}
