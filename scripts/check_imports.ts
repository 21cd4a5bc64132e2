/**
 * Guards the direction of imports: a process never imports another one's modules, layers import downwards,
 * and a page imports no other page. Names each offending import.
 */
import { globSync, readFileSync } from 'node:fs'
import { dirname, relative, resolve, sep } from 'node:path'

interface Rule {
  readonly from: string
  readonly to: readonly string[]
}

/** What the files below `from` may import of our own; the longest matching `from` holds. */
const RULES: readonly Rule[] = [
  { from: 'src/base/', to: ['src/base/'] },
  { from: 'src/note_format/', to: ['src/base/', 'src/note_format/'] },
  { from: 'src/core/', to: ['src/base/', 'src/note_format/', 'src/core/'] },
  { from: 'src/core/platform/', to: ['src/base/', 'src/core/platform/'] },
  {
    from: 'src/core/domains/',
    to: ['src/base/', 'src/note_format/', 'src/core/platform/', 'src/core/domains/', 'src/core/search/'],
  },
  { from: 'src/core/testing/', to: ['src/base/', 'src/core/', 'dev/', 'scripts/build_stale.ts'] },
  { from: 'src/main/', to: ['src/base/', 'src/main/'] },
  { from: 'src/main/shell/', to: ['src/base/', 'src/main/shell/'] },
  { from: 'src/page_bridge/', to: ['src/base/', 'src/page_bridge/'] },
  { from: 'src/mirror/', to: ['src/base/', 'src/mirror/'] },
  { from: 'src/renderer/', to: ['src/base/', 'src/note_format/', 'src/renderer/'] },
  { from: 'src/renderer/mind/', to: ['src/base/', 'src/renderer/mind/', 'src/renderer/shared/theme/tokens.css'] },
  {
    from: 'src/renderer/shared/',
    to: ['src/base/', 'src/note_format/', 'src/renderer/shared/', 'src/renderer/icons/'],
  },
  {
    from: 'src/renderer/shared/testing/',
    to: ['src/base/', 'src/page_bridge/', 'src/renderer/shared/'],
  },
  { from: 'dev/', to: ['src/base/', 'src/note_format/', 'dev/'] },
  { from: 'dev/cloud/seed/material/', to: ['src/main/shell/browser.ts', 'dev/'] },
  { from: 'dev/testing/', to: ['scripts/', 'dev/'] },
  { from: 'dev/road/', to: ['src/main/testing/', 'scripts/', 'src/base/', 'dev/'] },
  {
    from: 'dev/bench/',
    to: ['src/main/testing/', 'scripts/', 'src/base/', 'src/note_format/', 'src/core/testing/', 'dev/'],
  },
]

/** Stateless modules that stay with their subject although other processes load them too. */
const OPEN_TO_ALL: readonly string[] = ['dev/time_limits.ts']

const IMPORT = /(?:^|[\s;])(?:import|export)\s(?:[^'"`;]*?\sfrom\s*)?['"]([^'"]+)['"]|\bimport\(\s*['"]([^'"]+)['"]/g

const root = resolve(import.meta.dirname, '..')
const files = globSync('{src,dev}/**/*.{ts,vue,mts}', { cwd: root })
const offences = files.flatMap((file) => {
  const path = file.split(sep).join('/')
  const text = readFileSync(resolve(root, file), 'utf8')
  return [...text.matchAll(IMPORT)].flatMap((match) => {
    const name = match[1] ?? match[2] ?? ''
    if (!name.startsWith('.')) return []
    const target = relative(root, resolve(root, dirname(file), name))
      .split(sep)
      .join('/')
    const why = offence(path, target)
    return why ? [`${path}: imports ${target}: ${why}`] : []
  })
})

for (const line of offences) console.error(line)
if (offences.length) {
  console.error(`${offences.length} imports point the wrong way`)
  process.exit(1)
}

function offence(from: string, to: string): string | undefined {
  if (from.endsWith('.test.ts') || OPEN_TO_ALL.includes(to)) return undefined
  const rule = RULES.filter((one) => from.startsWith(one.from)).toSorted((a, b) => b.from.length - a.from.length)[0]
  if (rule && !rule.to.some((place) => to.startsWith(place)))
    return `${rule.from} may import only ${rule.to.join(', ')}`
  const page = /^src\/renderer\/pages\/([^/]+)\//
  const target = page.exec(to)?.[1]
  if (target && target !== page.exec(from)?.[1]) return 'a page imports no other page'
  return undefined
}
