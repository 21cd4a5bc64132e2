/**
 * The switches and the port of the API for outside tools. Main process, core and command-line tool share the file, so
 * nothing is cached: a change counts for all of them at once.
 */
import { readFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { systemAppData } from '../app_data.ts'
import { KeyedQueue } from '../async.ts'
import { fieldsOf } from '../is_record.ts'
import { OPEN_MODEL_FEATURES, type OpenModelConfig, type OpenModelFeature } from '../page_records.ts'
import { readStored, writeWholeFile } from './whole_file.ts'

export const DEFAULT_OPEN_MODEL_PORT = 46588
export const DISABLE_OPEN_MODEL_SERVICE_ARG = '--disable-open-model-service'
export const DEFAULT_OPEN_MODEL_CONFIG: Readonly<OpenModelConfig> = Object.freeze({
  ...switches(() => true),
  port: DEFAULT_OPEN_MODEL_PORT,
})

type Environment = Readonly<Record<string, string | undefined>>

const CONFIG_FILE = 'open_model_config.json'
const saves = new KeyedQueue()

/** Legacy files, environment, stored file: each overrides those before it. */
export function loadOpenModelConfig(env: Environment = process.env, isCli = isCliRuntime()): OpenModelConfig {
  const config = mergeConfig(mergeConfig(legacyLayer(env), environmentLayer(env)), firstJson(getConfigPaths(env)))
  return isCli ? { ...DEFAULT_OPEN_MODEL_CONFIG, port: config.port } : config
}

/** Answers what was written. Fails on a file that cannot be read, which may hold a switch that the user turned off. */
export function saveOpenModelConfig(patch: unknown, env: Environment = process.env): Promise<OpenModelConfig> {
  const [path, ...others] = getConfigPaths(env)
  if (!path) return Promise.reject(new Error('无法保存 open-model 配置'))
  return saves.run(path, async () => {
    const own = await readStored(path, (bytes): unknown => JSON.parse(bytes.toString('utf8')))
    const stored = own.kind === 'found' ? own.value : firstJson(others)
    const config = mergeConfig(mergeConfig(legacyLayer(env), stored), patch)
    await mkdir(dirname(path), { recursive: true })
    await writeWholeFile(path, JSON.stringify(config, null, 2), { isShared: true })
    return config
  })
}

export const saveOpenModelPort = (port: number, env?: Environment): Promise<OpenModelConfig> =>
  saveOpenModelConfig({ port }, env)

export const isEnabled = (feature: OpenModelFeature): boolean => loadOpenModelConfig()[feature].enabled

export const getOpenModelPort = (): number => loadOpenModelConfig().port

export const getDisabledMessage = (feature: OpenModelFeature, label: string): string =>
  `${label} 未启用，请在 墨笺笔记->设置->开放模型接口中】启用 ${feature} 功能`

export const getConfigPaths = (env: Environment = process.env): string[] =>
  configFolders(env).map((folder) => join(folder, CONFIG_FILE))

export const getConfigPath = (env?: Environment): string => getConfigPaths(env)[0] ?? ''

export const shouldDisableOpenModelServiceFromArgs = (args: readonly string[] = process.argv): boolean =>
  args.includes(DISABLE_OPEN_MODEL_SERVICE_ARG)

function mergeConfig(base: unknown, patch: unknown): OpenModelConfig {
  const [below, above] = [fieldsOf(base), fieldsOf(patch)]
  return {
    ...switches((feature) => switchOf(above[feature]) ?? switchOf(below[feature]) ?? true),
    port: toPort(above['port'] === undefined ? below['port'] : above['port']),
  }
}

function switches(isOn: (feature: OpenModelFeature) => boolean): Omit<OpenModelConfig, 'port'> {
  const of = (feature: OpenModelFeature) => ({ enabled: isOn(feature) })
  return { note: of('note'), schedule: of('schedule'), book: of('book'), office: of('office'), common: of('common') }
}

function switchOf(entry: unknown): boolean | undefined {
  const { enabled } = fieldsOf(entry)
  return typeof enabled === 'boolean' ? enabled : undefined
}

function toPort(value: unknown): number {
  const port = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0
  return Number.isInteger(port) && port >= 1 && port <= 65_535 ? port : DEFAULT_OPEN_MODEL_PORT
}

/** Earlier versions kept one file for each feature; the knowledge base never had one. */
function legacyLayer(env: Environment): unknown {
  const paths = (feature: string) => configFolders(env).map((one) => join(one, `open_model_${feature}_config.json`))
  return switches((feature) => feature === 'common' || (switchOf(firstJson(paths(feature))) ?? true))
}

function environmentLayer(env: Environment): unknown {
  return Object.fromEntries(
    OPEN_MODEL_FEATURES.flatMap((feature) => {
      const value = env[`OPEN_MODEL_${feature.toUpperCase()}_ENABLED`]?.toLowerCase()
      return value === undefined ? [] : [[feature, { enabled: ['1', 'true', 'on', 'yes'].includes(value) }]]
    }),
  )
}

function firstJson(paths: readonly string[]): unknown {
  for (const path of paths) {
    try {
      return JSON.parse(readFileSync(path, 'utf8'))
    } catch {
      // missing or unusable: the next folder may have one
    }
  }
  return undefined
}

function configFolders(env: Environment): string[] {
  const home = env['HOME'] || homedir()
  const roots = [env['APPDATA'] || systemAppData(env, process.platform, home), home]
  return [...new Set(roots.filter(Boolean).map((root) => join(root, 'strivo')))]
}

function isCliRuntime(): boolean {
  return [process.execPath, process.argv[1] ?? ''].some((path) => basename(path).includes('strivo-cli'))
}
