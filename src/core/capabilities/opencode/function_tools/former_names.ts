/**
 * What the agent has renamed, and from what. The user knows a thing by its former name, so the question before its
 * deletion gives that too, also days later.
 */
import { join } from 'node:path'
import { onceDone } from '../../../../base/async.ts'
import { quoteWords } from '../../../../base/assistant/quote_words.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { readWholeFile, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { listOf, parseJson, textOf } from '../../../../base/read_values.ts'

interface Renaming {
  readonly keys: readonly string[]
  readonly from: string
  readonly to: string
}

const MAX_RENAMINGS = 2000

/** Beside the agent server's own database. One account must not read the titles of another. */
const FILE = join(process.env.XDG_DATA_HOME ?? '', `former_names-${process.env.OPENCODE_USER_ID}.json`)

/** To be called before the change. A key names the kind of thing and its id. */
export async function rememberRename(keys: readonly string[], from: string, to: string): Promise<void> {
  const all = await allRenamings()
  if (from === to) return
  all.push({ keys, from, to })
  all.splice(0, all.length - MAX_RENAMINGS)
  await writeWholeFile(FILE, () => JSON.stringify(all))
}

/** Empty for what has its own name. The name is compared too, since a thing can get another id. */
export async function formerNames(keys: readonly string[], name: string): Promise<string> {
  const kindOf = (key = '') => key.slice(0, key.indexOf(':'))
  const names = new Set([name])
  for (const renaming of (await allRenamings()).toReversed()) {
    const isSame = renaming.keys.some((key) => keys.includes(key))
    if (isSame || (kindOf(renaming.keys[0]) === kindOf(keys[0]) && names.has(renaming.to))) names.add(renaming.from)
  }
  const former = [...names].slice(1).toReversed()
  return former.length ? `（溪溪改名前叫${former.map((from) => quoteWords(from, '「」')).join('、')}）` : ''
}

const allRenamings = onceDone(async (): Promise<Renaming[]> => {
  const stored = listOf(parseJson((await readWholeFile(FILE))?.toString('utf8'))).map(fieldsOf)
  return stored.map(({ keys, from, to }) => ({ keys: listOf(keys).map(textOf), from: textOf(from), to: textOf(to) }))
})
