import { readFile, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { enterAssistantHome } from '../../../testing/enter_assistant_home.ts'
import { resolveModelLimitView } from '../common/model_limit.ts'
import { chosenModelsOf, getGlobalConfig } from './global_config_view.ts'
import { ensureOpenVidiProtectedPermissionConfig } from './opencode_global_config_service.ts'
import {
  addCustomProvider,
  ensurePrimaryModel,
  setDefaultModel,
  setMemoryConfig,
  updateSkillPermission,
} from './settings_changes.ts'

test('a change of a provider keeps what it leaves out, and the key is never on disk in clear', async () => {
  const home = await enterAssistantHome()
  const models = { m1: { limit: { context: 200_000 } }, ' ': {}, 'gpt-4o': { name: '四' } }
  await addCustomProvider({ originalId: 'a', baseURL: 'https://a/v1', apiKey: 'sk-very-secret', models })
  await addCustomProvider({ id: 'a', name: '甲', npm: '@ai-sdk/openai', apiKey: '', models: {} })
  const view = await getGlobalConfig()
  expect(view.provider.a).toMatchObject({ name: '甲', options: { baseURL: 'https://a/v1', apiKey: 'sk-very-secret' } })
  expect(Object.keys(view.provider.a?.models ?? {})).toEqual(['m1', 'gpt-4o'])
  const stored = () => readFile(join(home.runtimeRoot, 'settings.json'), 'utf8')
  expect(await stored()).toContain('openai-responses')
  await addCustomProvider({ id: 'a', npm: 'left-pad' })
  expect(await stored()).not.toMatch(/openai-responses|left-pad|sk-very-secret|sk-local/)
})

const a = { models: [{ id: 'm1' }, { id: 'm2' }] }
test.each([
  ['glm', { a }, 'glm', 'old'],
  ['a/m2', { a }, 'a/m2', 'old'],
  ['gone/x', { a }, 'a/m1', 'a/m1'],
  ['gone/x', {}, 'gone/x', 'old'],
  ['', {}, 'deepseek-v4-flash', 'old'],
  ['', { empty: { models: [] }, a }, '', ''],
])('the default "%s" with the providers %j becomes "%s"', (chosen, providers, primary, small) => {
  const config = { models: { providers }, agents: { defaults: { model: { primary: chosen, fallbacks: ['old'] } } } }
  expect(chosenModelsOf(ensurePrimaryModel(config))).toEqual({ primary, small })
})

test.each([
  [{ maxInputLength: 128 }, 128_000, 128_000, 4096],
  [{ limit: { context: 200_000 } }, 200_000, 200_000, 4096],
  [{ limit: { input: '32000', output: 8192 } }, 32_000, 32_000, 8192],
  [{ limit: { context: -1 } }, 60_000, 60_000, 4096],
])('the limit of %j', (entry, context, input, output) => {
  expect(resolveModelLimitView(entry)).toEqual({ context, input, output })
})

test('a hand edit counts at once, and a broken file is kept when the next change is written', async () => {
  const home = await enterAssistantHome()
  await home.writeSettings({ memory: { enabled: true, mine: 1 } })
  expect(await setMemoryConfig({ enabled: 'true' })).toMatchObject({
    config: { model: 'local/m1', memory: { enabled: false, mine: 1 } },
  })
  await home.writeSettings('{"models": {"providers": 半')
  expect(await getGlobalConfig()).toEqual({
    model: 'deepseek-v4-flash',
    small_model: 'deepseek-v4-flash',
    provider: {},
  })
  await setMemoryConfig({ enabled: true })
  const [, aside = ''] = (await readdir(home.runtimeRoot)).toSorted()
  expect(await readFile(join(home.runtimeRoot, aside), 'utf8')).toBe('{"models": {"providers": 半')
})

test.each([
  ['the only account', [], 'local/m1'],
  ['nobody when there are several accounts', ['u2'], 'deepseek-v4-flash'],
])('providers of an older file belong to %s', async (_case, others, model) => {
  const home = await enterAssistantHome()
  for (const userId of [...others, 'u1']) await home.signIn(userId)
  await home.writeSettings({ memory: { enabled: true }, models: { providers: { local: a } } })
  await updateSkillPermission({ skillName: 'pdf', permission: 'deny' })
  expect(await getGlobalConfig()).toMatchObject({ model, memory: { enabled: true } })
  await home.signIn('u3')
  expect(await getGlobalConfig()).toMatchObject({ model: 'deepseek-v4-flash', provider: {} })
})

test('each account has its own providers, model and memory switch; permissions hold for all', async () => {
  const home = await enterAssistantHome()
  await addCustomProvider({ id: 'hers', apiKey: 'sk-hers', models: { m1: {} } })
  await setDefaultModel({ model: 'hers/m1' })
  await setMemoryConfig({ enabled: true })
  await updateSkillPermission({ skillName: 'pdf', permission: 'deny' })
  const hers = await getGlobalConfig()
  await home.signIn('u2')
  const his = await getGlobalConfig()
  expect(his).toMatchObject({ model: 'deepseek-v4-flash', provider: {}, permission: { skill: { pdf: 'deny' } } })
  expect(JSON.stringify(his)).not.toMatch(/hers|memory/)
  await addCustomProvider({ id: 'his', apiKey: 'sk-his', models: { m2: {} } })
  await home.signIn('u1')
  expect(await getGlobalConfig()).toEqual(hers)
})

test('200 changes at once lose none', async () => {
  await enterAssistantHome()
  const names = Array.from({ length: 100 }, (_, place) => `n${place}`)
  await Promise.all(
    names.flatMap((name) => [
      updateSkillPermission({ skillName: name, permission: 'deny' }),
      addCustomProvider({ id: name }),
      ...(name === 'n50' ? [ensureOpenVidiProtectedPermissionConfig()] : []),
    ]),
  )
  const { provider, permission } = await getGlobalConfig()
  expect(Object.keys(provider)).toEqual(['local', ...names])
  expect(permission).toMatchObject({
    skill: Object.fromEntries(names.map((name) => [name, 'deny'])),
    read: { src: 'deny' },
  })
})
