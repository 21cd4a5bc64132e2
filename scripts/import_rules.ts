/** Which folder may import which. `check_imports.ts` applies these rules to the whole tree. */

const BASE = ['src/base/']
const CORE = [...BASE, 'src/note_format/', 'src/core/platform/']
const DOMAINS = [...CORE, 'src/core/domains/', 'src/core/search/']
const RENDERER = [...BASE, 'src/note_format/', 'src/renderer/shared/', 'src/renderer/icons/']
const NOTES = [
  ...RENDERER,
  'src/renderer/editor/',
  'src/renderer/fusion/',
  'src/renderer/mind/',
  'src/renderer/transcript/',
  'src/renderer/things/',
  'src/renderer/account/',
  'src/renderer/notes/',
]
const DEV = [...BASE, 'src/note_format/', 'dev/']

/** What the files below a folder may import besides their own folder; the longest matching folder holds. */
const RULES: Readonly<Record<string, readonly string[]>> = {
  'src/base/': [],
  'src/note_format/': BASE,
  'src/page_bridge/': BASE,
  'src/mirror/': BASE,
  'src/main/': BASE,
  'src/main/shell/': BASE,

  'src/core/': CORE,
  'src/core/platform/': BASE,
  'src/core/domains/': DOMAINS,
  'src/core/search/': DOMAINS,
  'src/core/capabilities/': [...DOMAINS, 'src/core/open_model/'],
  'src/core/open_model/': [...DOMAINS, 'src/core/interfaces/http/common/'],
  'src/core/interfaces/': [...DOMAINS, 'src/core/capabilities/', 'src/core/open_model/'],
  'src/core/cli/': [...CORE, 'src/core/interfaces/cli/', 'src/core/bootstrap.ts', 'src/core/shutdown.ts'],
  'src/core/testing/': [...BASE, 'src/core/', 'dev/', 'scripts/build_stale.ts'],

  'src/renderer/shared/': RENDERER,
  'src/renderer/shared/testing/': [...BASE, 'src/page_bridge/', 'src/renderer/shared/'],
  'src/renderer/icons/': BASE,
  'src/renderer/editor/': RENDERER,
  'src/renderer/fusion/': [...BASE, 'src/note_format/', 'src/renderer/editor/', 'src/renderer/shared/html/'],
  'src/renderer/mind/': [...BASE, 'src/renderer/shared/theme/tokens.css'],
  'src/renderer/transcript/': BASE,
  'src/renderer/reading/': [...BASE, 'src/renderer/shared/html/'],
  'src/renderer/pdf/': RENDERER,
  'src/renderer/account/': RENDERER,
  'src/renderer/assistant/': NOTES,
  'src/renderer/things/': RENDERER,
  'src/renderer/drive/': RENDERER,
  'src/renderer/articles/': RENDERER,
  'src/renderer/export/': RENDERER,
  'src/renderer/gallery/': RENDERER,
  'src/renderer/pages/': [...BASE, 'src/note_format/', 'src/renderer/'],
  'src/renderer/notes/': NOTES,
  'src/renderer/schedule/': NOTES,
  'src/renderer/books/': [...NOTES, 'src/renderer/drive/', 'src/renderer/articles/'],

  'dev/': DEV,
  'dev/cloud/seed/material/': ['src/main/shell/browser.ts', 'dev/'],
  'dev/testing/': ['scripts/', 'dev/'],
  'dev/road/': [...DEV, 'src/main/testing/', 'scripts/'],
  'dev/bench/': [...DEV, 'src/main/testing/', 'scripts/', 'src/core/testing/'],
}

/** Each folder directly below one of these needs a rule of its own. */
const NEEDS_OWN_RULE = /^src\/(?:(?:core|renderer)\/)?[^/]+\//

/** The folders of `renderer/notes` that all kinds of note share. Every other folder there is one kind's. */
const SHARED_BY_KINDS = [
  'actions',
  'detail',
  'editor_host',
  'history',
  'list',
  'mind_host',
  'open',
  'passwords',
  'recycle',
  'search',
  'share',
  'state',
]
/** Loads the kinds' views, on demand. */
const KINDS_TABLE = 'src/renderer/notes/open/note_kinds.ts'

/** Why the file is in the wrong place, if it is. */
export function placeOffence(file: string): string | undefined {
  const folder = NEEDS_OWN_RULE.exec(file)?.[0] ?? ruleFolderOf(file)
  return folder && folder in RULES ? undefined : `${folder ?? 'its folder'} has no rule in scripts/import_rules.ts`
}

/** Why `from` must not import `to`, a path from the root or a `node:` module. */
export function importOffence(from: string, to: string, isLazy = false): string | undefined {
  if (from.endsWith('.test.ts')) return undefined
  if ((to.startsWith('node:') || to.startsWith('src/base/node/')) && runsInPages(from))
    return 'pages load this file, and they have no Node'
  if (to.startsWith('node:') || to === 'dev/time_limits.ts') return undefined

  const folder = ruleFolderOf(from)
  const allowed = folder ? [folder, ...(RULES[folder] ?? [])] : []
  if (!allowed.some((place) => to.startsWith(place))) return `it may import only ${[...new Set(allowed)].join(', ')}`

  const crosses = (pattern: RegExp) => pattern.test(to) && pattern.exec(to)?.[1] !== pattern.exec(from)?.[1]
  if (crosses(/^src\/renderer\/pages\/([^/]+)\//)) return 'a page imports no other page'
  const isForeignDao = to.includes('/repo/') && crosses(/^src\/core\/domains\/([^/]+)\//)
  if (isForeignDao && from.startsWith('src/core/domains/')) return 'a domain uses another one through its service'
  const kind = kindOf(to)
  if (kind && kind !== kindOf(from) && !(from === KINDS_TABLE && isLazy))
    return `a kind of note is reached only through the lazy views of ${KINDS_TABLE}`
  return undefined
}

const ruleFolderOf = (file: string): string | undefined =>
  Object.keys(RULES)
    .filter((folder) => file.startsWith(folder))
    .toSorted((a, b) => b.length - a.length)[0]

const runsInPages = (file: string): boolean =>
  /^src\/(?:base\/(?!node\/)|note_format\/|page_bridge\/|renderer\/)/.test(file)

function kindOf(file: string): string | undefined {
  const folder = /^src\/renderer\/notes\/([^/]+)\//.exec(file)?.[1]
  return folder && !SHARED_BY_KINDS.includes(folder) ? folder : undefined
}
