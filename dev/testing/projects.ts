/** Sorts test files into projects by what they cost. A file's place follows from its name and its text alone. */
import { existsSync, globSync, readFileSync } from 'node:fs'
import { posix, resolve, sep } from 'node:path'

/** In the order in which they run: the light ones first. */
export const PROJECTS = ['pure', 'zones', 'pages', 'clipboard', 'core', 'program', 'desktop'] as const
export type Project = (typeof PROJECTS)[number]

/** A test that travels. */
const ZONES = "stubEnv('TZ'"

const root = resolve(import.meta.dirname, '../..')
const IMPORT = /^(?:import|export) (?!type )[^'"]*?from '([^']+)'|\bimport\('([^']+)'\)/gm

/** Keys, calls and menu lines by which a page test reaches the clipboard that all pages of a browser share. */
const CLIPBOARD =
  /navigator\s*\.clipboard|userEvent\.(copy|cut|paste)\(|\{(Control|Meta)\w*>\}(\{Shift>\})?[cxv]|\bctrl\('[cxv]|复制|剪切|粘贴/i

/** The first line holds of which a test imports something, itself or through its helpers. */
const SIGNS: readonly (readonly [Project, readonly string[]])[] = [
  ['desktop', ['dev/drive/virtual_desktop.ts']],
  [
    'program',
    ['src/main/testing/program_process.ts', 'src/main/shell/shell.ts', 'src/main/shell/browser.ts', 'playwright'],
  ],
  [
    'core',
    [
      'dev/testing/run_walks.ts',
      'src/core/testing/core_process.ts',
      'src/core/testing/assistant_home.ts',
      'src/core/testing/cli_tool.ts',
      'src/main/child_processes/note_server.ts',
    ],
  ],
]

export function testFilesByProject(): Record<Project, string[]> {
  const files: Record<Project, string[]> = {
    pure: [],
    zones: [],
    pages: [],
    clipboard: [],
    core: [],
    program: [],
    desktop: [],
  }
  for (const file of globSync('{src,dev,scripts}/**/*.test.ts', { cwd: root })) {
    const path = file.replaceAll(sep, '/')
    if (process.platform !== 'win32' || !needsLinux(path)) files[projectOf(path)].push(path)
  }
  return files
}

/** `test` is a path from the repository's root. */
export function projectOf(test: string): Project {
  if (test.startsWith('src/renderer/') || test.endsWith('.dom.test.ts'))
    return CLIPBOARD.test(readFileSync(resolve(root, test), 'utf8')) ? 'clipboard' : 'pages'
  if (readFileSync(resolve(root, test), 'utf8').includes(ZONES)) return 'zones'
  const reached = new Set([test])
  for (const file of reached) if (file === test || isHelper(file)) for (const one of importsOf(file)) reached.add(one)
  const signed = SIGNS.find(([, signs]) => signs.some((sign) => reached.has(sign)))
  return signed?.[0] ?? (importsOf(test).includes('node:child_process') ? 'core' : 'pure')
}

/**
 * Its stand-ins for programs are scripts, which Windows cannot start: it would take the real ones, and with them the
 * user's registry. Or it lets a scripted model answer, which only the agent server asks, and that has Linux packages only.
 */
const needsLinux = (test: string): boolean =>
  /#!\/bin\/sh|\/scripted_model\.ts'/.test(readFileSync(resolve(root, test), 'utf8'))

const isHelper = (file: string): boolean =>
  /^dev\/(?!cloud\/)|\/test(ing|_)/.test(file) && existsSync(resolve(root, file))

function importsOf(file: string): string[] {
  return [...readFileSync(resolve(root, file), 'utf8').matchAll(IMPORT)]
    .map((match) => match[1] ?? match[2] ?? '')
    .map((name) => (name.startsWith('.') ? posix.join(posix.dirname(file), name) : name))
}

/** What forked processes run, which no import of a test shows. */
const RUNS: readonly (readonly [RegExp, readonly Project[]])[] = [
  [/^(package(-lock)?\.json|vite\.config\.ts|dev\/testing\/|dev\/time_limits\.ts)/, PROJECTS],
  [/^(src\/base\/|rolldown\.config\.ts|scripts\/build)/, ['core', 'program', 'desktop']],
  [/^src\/(core|note_format)\//, ['core', 'program']],
  [/^packages\//, ['core']],
  [/^(src\/(main|page_bridge|renderer|mirror)|scripts|platform)\//, ['program', 'desktop']],
]

/** The projects that a change of this file can break as a whole. */
export function projectsRunning(file: string): readonly Project[] {
  if (/\.(test\.ts|md)$/.test(file)) return []
  return RUNS.find(([pattern]) => pattern.test(file))?.[1] ?? []
}
