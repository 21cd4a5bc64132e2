/** Writes the table of model limits from the agent server's own catalogue, offline: `npx node scripts/models_snapshot.ts` */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline'

interface Model {
  readonly name?: string
  readonly limit: { readonly context: number; readonly input?: number; readonly output?: number }
}
type Catalogue = readonly { readonly id: string; readonly models: Readonly<Record<string, Model>> }[]

const ROOT = resolve(import.meta.dirname, '..')
const TARGET = join(ROOT, 'src/core/capabilities/opencode/common/models_snapshot.ts')

/** These hold whatever the catalogue says. */
const PINNED_ROWS = [
  '302ai|claude-opus-4-6||1000000||128000',
  '302ai|glm-5v-turbo|GLM-5V-Turbo|200000||131072',
  '302ai|gpt-5.4||1050000|922000|128000',
  'abacus|claude-opus-4-6|Claude Opus 4.6|200000||128000',
  'abacus|zai-org/glm-5|GLM-5|204800||131072',
  'abliteration-ai|abliterated-model|Abliterated Model|150000|150000|8192',
  'alibaba-token-plan|qwen-image-2.0|Qwen Image 2.0|8192||',
  'azure|kimi-k2.6|Kimi K2.6|262144||262144',
]

const listed = (await readCatalogue()).flatMap(({ id: provider, models }) =>
  Object.entries(models)
    .filter(([, { limit }]) => limit.context > 0)
    .map(([id, { name = '', limit }]) =>
      [provider, id, name === id ? '' : name, limit.context, limit.input || '', limit.output || '']
        .map((cell) =>
          String(cell)
            .replace(/[|`$\\\s]+/g, ' ')
            .trim(),
        )
        .join('|'),
    ),
)
const byModel = new Map([...listed, ...PINNED_ROWS].map((row) => [row.split('|', 2).join(' '), row]))
const rows = [...byModel].toSorted(([a], [b]) => (a < b ? -1 : 1)).map(([, row]) => row)
const header =
  '/** Made by scripts/models_snapshot.ts. A row is provider|model|name|context|input|output, in tokens. */'
await writeFile(TARGET, `${header}\nexport const snapshot: string = \`\n${rows.join('\n')}\n\`\n`)
console.log(`${rows.length} models`)

async function readCatalogue(): Promise<Catalogue> {
  const home = await mkdtemp(join(tmpdir(), 'catalogue-'))
  const env = { PATH: process.env.PATH, HOME: home, OPENCODE_DISABLE_MODELS_FETCH: '1', npm_config_offline: 'true' }
  const args = [join(ROOT, 'packages/cli/entry.mjs'), 'serve', '--hostname', '127.0.0.1', '--port', '0']
  const server = spawn(process.execPath, args, { cwd: home, env, stdio: ['ignore', 'pipe', 'inherit'] })
  const ended = once(server, 'exit')
  try {
    for await (const line of createInterface(server.stdout)) {
      const url = /http:\/\/\S+/.exec(line)?.[0]
      if (url) return ((await (await fetch(`${url}/provider`)).json()) as { all: Catalogue }).all
    }
    throw new Error('the agent server did not start')
  } finally {
    server.kill()
    await ended
    await rm(home, { recursive: true, force: true })
  }
}
