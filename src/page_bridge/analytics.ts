import type { AnalyticsSettings } from '../base/bridge_calls.ts'
import type { AnalyticsMembers, Shell, VexoCollector } from '../base/bridge_types.ts'
import storag from '../base/utils/storage_utils.ts'
import { readInstalledVersion } from '../base/utils/installed_version.ts'
import { pageStorage } from '../base/page_storage.ts'
import type { MainProcess } from './main_process.ts'

const METHODS = [
  'init',
  'onEvent',
  'onError',
  'bindUser',
  'unbindUser',
  'updateCustomConfig',
  'setChannel',
  'setDuid',
  'setAppVersion',
  'setClientIP',
  'setHeaderUdp',
] as const

const UNKNOWN_VERSION = '3.0.0.8'
const ANONYMOUS = 'strivo_pc'
/** The collector replaces its own functions while it loads, so the patch is put back for half a minute. */
const PATCH_AGAIN_MS = 500
const PATCH_TIMES = 60

type OnEvent = VexoCollector['onEvent'] & { __pcAnalyticsPatchedOnEvent?: true }
type Method = (...args: unknown[]) => unknown

interface AnalyticsPage {
  VexoCollector?: VexoCollector | undefined
  __patchPcAnalyticsOnEvent?: () => void
  __pcAnalyticsPatchInstalled?: true
}

const page = globalThis as AnalyticsPage

/**
 * Starts the maker's usage collector in the page. Without its settings nothing is loaded, and there is no
 * `VexoCollector` to send events to.
 */
export function analyticsMembers(main: MainProcess, shell: Shell): AnalyticsMembers {
  const settings = main.constants.analytics
  let held: VexoCollector | undefined
  let isInitialised = false

  function versionText(): string {
    const result = readInstalledVersion(shell)
    const { pro, ver } = result.code === 0 ? parseRecord(result.data) : {}
    if (pro !== undefined) call(held, 'setChannel', pro)
    return typeof ver === 'string' ? ver : UNKNOWN_VERSION
  }

  return {
    idataInit() {
      if (!settings) return
      loadCollector(settings)
      const fallback = versionText()
      page.__patchPcAnalyticsOnEvent = () => patchOnEvent(() => commonProperties(shell, fallback))
      page.__patchPcAnalyticsOnEvent()
      if (page.__pcAnalyticsPatchInstalled) return
      page.__pcAnalyticsPatchInstalled = true
      let times = 0
      const timer = setInterval(() => {
        page.__patchPcAnalyticsOnEvent?.()
        if (++times === PATCH_TIMES) clearInterval(timer)
      }, PATCH_AGAIN_MS)
    },
    setVexoCollector(collector) {
      held = collector
      if (isInitialised || !collector || !settings) return
      isInitialised = true
      call(collector, 'init', settings.appId, {
        host: new RegExp(location.hostname.replaceAll('.', String.raw`\.`)),
        debug: false,
        spa: false,
        collectUrl: '',
        configUrl: '',
        analysisUrl: '',
        source: '',
      })
      const userId = storag.getUserId() || ANONYMOUS
      call(collector, 'setDuid', userId)
      call(collector, 'bindUser', userId, {})
      call(collector, 'setAppVersion', versionText())
    },
  }
}

/** Until its code has loaded, the collector only queues what it is told. */
function loadCollector({ host, integrity }: AnalyticsSettings): void {
  const queue: unknown[] = []
  const collector: Record<string, unknown> = { _e: queue }
  for (const method of METHODS) collector[method] = (...args: unknown[]) => void queue.push([method, args])
  page.VexoCollector = collector as VexoCollector
  const script = document.createElement('script')
  script.async = true
  script.src = `https://${host}/entry.js?sdk_ver=1.4.0`
  script.integrity = integrity
  script.crossOrigin = 'anonymous'
  document.head?.prepend(script)
}

function patchOnEvent(common: () => Record<string, string>): void {
  const collector = page.VexoCollector
  const previous = collector?.onEvent as OnEvent | undefined
  if (!collector || typeof previous !== 'function' || previous.__pcAnalyticsPatchedOnEvent) return
  const patched: OnEvent = (event, fields, ...rest) => {
    const own = fields === undefined || fields === null ? {} : fields
    if (typeof own !== 'object' || Array.isArray(own)) return previous.call(collector, event, fields, ...rest)
    const { is_pro: _pro, system_language: _language, ...udmap } = { ...common(), ...normalizeUdmap(own) }
    return previous.call(collector, event, udmap, ...rest)
  }
  patched.__pcAnalyticsPatchedOnEvent = true
  collector.onEvent = patched
}

function commonProperties(shell: Shell, fallbackVersion: string): Record<string, string> {
  const userId = normalizeValue(storag.getUserId())
  const { ver } = parseRecord(pageStorage.getText('version') ?? '')
  return {
    user_id: userId,
    is_login: userId ? '1' : '0',
    client: 'PC_app',
    os: shell.isMac ? 'mac' : shell.isWin ? 'windows' : 'unknown',
    app_version: normalizeValue(ver) || fallbackVersion,
  }
}

const normalizeUdmap = (fields: object): Record<string, string> =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, normalizeValue(value)]))

function normalizeValue(value: unknown): string {
  if (typeof value === 'string') return value
  if (typeof value === 'boolean') return value ? '1' : '0'
  return typeof value === 'bigint' || Number.isFinite(value) ? String(value) : ''
}

function parseRecord(text: string): { pro?: unknown; ver?: unknown } {
  try {
    return (JSON.parse(text) ?? {}) as { pro?: unknown; ver?: unknown }
  } catch {
    return {} // events then carry the fallback version
  }
}

function call(collector: VexoCollector | undefined, method: string, ...args: unknown[]): void {
  const found = collector?.[method]
  if (typeof found === 'function') (found as Method).apply(collector, args)
}
