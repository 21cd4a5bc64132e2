import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { OPEN_MODEL_FEATURES } from '../page_records.ts'
import { getConfigPath, loadOpenModelConfig, saveOpenModelConfig, saveOpenModelPort } from './open_model_config.ts'

const [ON, OFF] = [{ enabled: true }, { enabled: false }]

/** Files by "app/…" or "home/…" and what follows "open_model_" in their names. */
function environment(files: Record<string, unknown>, variables: Record<string, string> = {}) {
  const root = mkdtempSync(join(tmpdir(), 'open-model-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  for (const [place, content] of Object.entries(files)) {
    const [folder = '', name] = place.split('/')
    mkdirSync(join(root, folder, 'strivo'), { recursive: true })
    const text = typeof content === 'string' ? content : JSON.stringify(content)
    writeFileSync(join(root, folder, 'strivo', `open_model_${name}.json`), text)
  }
  return { APPDATA: join(root, 'app'), HOME: join(root, 'home'), ...variables }
}

test.each<[string, Record<string, unknown>, Record<string, string>, string[], number]>([
  ['nothing set', {}, {}, [], 46588],
  ['variables', {}, { OPEN_MODEL_NOTE_ENABLED: '', OPEN_MODEL_BOOK_ENABLED: 'TRUE' }, ['note'], 46588],
  ['a legacy file', { 'home/office_config': OFF, 'app/common_config': OFF }, {}, ['office'], 46588],
  ['a variable over a legacy file', { 'app/book_config': OFF }, { OPEN_MODEL_BOOK_ENABLED: 'on' }, [], 46588],
  [
    'the file over all',
    { 'app/config': { note: OFF, port: '8080' } },
    { OPEN_MODEL_NOTE_ENABLED: '1' },
    ['note'],
    8080,
  ],
  ['values of the wrong kind', { 'app/config': { note: { enabled: 'false' }, port: 80.5 } }, {}, [], 46588],
  ['the next folder after a broken file', { 'app/config': '{', 'home/config': { book: OFF } }, {}, ['book'], 46588],
])('loading: %s', (_case, files, variables, off, port) => {
  const config = loadOpenModelConfig(environment(files, variables))
  expect([OPEN_MODEL_FEATURES.filter((feature) => !config[feature].enabled), config.port]).toEqual([off, port])
})

test('saves at once lose nothing; the command line has all features without switching them on for others', async () => {
  const env = environment({ 'app/config': '{', 'home/office_config': OFF }, { OPEN_MODEL_BOOK_ENABLED: '0' })
  await Promise.all([saveOpenModelConfig({ note: OFF, other: 1 }, env), saveOpenModelPort(5000, env)])
  const stored = { note: OFF, schedule: ON, book: ON, office: OFF, common: ON, port: 5000 }
  expect(loadOpenModelConfig(env)).toEqual(stored)
  expect(loadOpenModelConfig(env, true)).toEqual({ ...stored, note: ON, office: ON })
  expect(readdirSync(join(getConfigPath(env), '..')).join()).toContain('.damaged-')
})
