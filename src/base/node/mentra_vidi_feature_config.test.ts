import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'

/** As on a machine where the assistant runs, or does not. */
async function load(isAssistantOff: boolean) {
  vi.resetModules()
  vi.stubEnv('STRIVO_FLAGS', `isAssistantOff=${isAssistantOff ? 1 : 0}`)
  return import('./mentra_vidi_feature_config.ts')
}

test('where the assistant cannot run the switch reads off, and the file keeps the choice', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'feature-'))
  const data = join(folder, 'data', 'user1')
  const off = await load(true)
  const path = off.getMentraVidiFeatureConfigPath(data)
  expect(path).toBe(join(folder, 'config', 'mentra_vidi_feature_config.json'))
  expect(await off.saveMentraVidiFeatureConfig({ enabled: true }, data)).toEqual({ enabled: false })
  expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ enabled: true })

  const on = await load(false)
  expect(on.loadMentraVidiFeatureConfig(data)).toEqual({ enabled: true })
  for (const [text, enabled] of [
    ['{"enabled":"false"}', true],
    ['{', true],
    ['{"enabled":false}', false],
  ] as const) {
    writeFileSync(path, text)
    expect(on.loadMentraVidiFeatureConfig(data)).toEqual({ enabled })
  }
  rmSync(folder, { recursive: true })
  vi.unstubAllEnvs()
})
