/** Decides when the main window is linked with the notebook, and tells the assistant's page how that stands. */
import rendererConfig from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { cloudHttpClient } from '../../shared/clients/cloud_http_client.ts'
import { beforeLogout } from '../../shared/logout.ts'
import {
  readOfficeBookConnectionEnabled,
  watchOfficeBookConnectionEnabled,
} from '../../shared/mentra_office_book_connection_setting.ts'
import { isMentraVidiEnabled } from '../../shared/mentra_vidi_feature.ts'
import { type MentraWsClient, MentraWsCloseCode, type MentraWsStatus, mentraWs } from './mentra_ws.ts'
import { getMentraWsIdentity, type MentraWsIdentity } from './mentra_ws_url.ts'

export interface OfficeBookWsState {
  readonly wsStatus: MentraWsStatus
  readonly deviceState: 'checking' | 'available' | 'unavailable'
  /** The user's switch. */
  readonly connectionEnabled: boolean
  /** False for an account that has no notebook for the link. */
  readonly needEnable: boolean
}

interface AutostartPorts {
  readonly client: MentraWsClient
  readonly identity: () => MentraWsIdentity
  readonly isOnline: () => boolean
  readonly isFeatureOn: () => boolean
  readonly watchFeature: (listener: (change: { enabled: boolean }) => void) => () => void
  readonly isSwitchedOn: () => boolean
  readonly watchSwitch: (listener: (change: { enabled: boolean }) => void) => () => void
  readonly needsLink: (userId: string) => Promise<boolean>
}

type Listener = (state: OfficeBookWsState) => void

const RETRY_MS = 5000
const CLOSE = MentraWsCloseCode
const WITHOUT_DEVICE = { needEnable: false, deviceState: 'unavailable' } as const

export function createOfficeBookWsAutostart(ports: AutostartPorts) {
  const { client } = ports
  const listeners = new Set<Listener>()
  let state: OfficeBookWsState = {
    wsStatus: client.getStatus(),
    deviceState: 'checking',
    connectionEnabled: ports.isSwitchedOn(),
    needEnable: false,
  }
  let watchers: (() => void)[] = []
  let retryTimer: ReturnType<typeof setInterval> | undefined
  /** Only the newest device check counts. */
  let generation = 0

  const getOfficeBookWsState = (): OfficeBookWsState => ({
    ...state,
    wsStatus: client.getStatus(),
    connectionEnabled: ports.isSwitchedOn(),
  })

  function merge(changes: Partial<OfficeBookWsState>): void {
    state = { ...state, ...changes }
    for (const listener of listeners) {
      try {
        listener({ ...state })
      } catch (error) {
        console.error('[mentra] a listener of the notebook link failed', error)
      }
    }
  }

  /** What was written without a network goes out when it is back. */
  const leaveNetwork = () => client.disconnect(...CLOSE.networkOffline, { keepsPending: true })

  /** Whether both switches are on; otherwise the link ends here. */
  function mayConnect(): boolean {
    const connectionEnabled = ports.isSwitchedOn()
    if (connectionEnabled && ports.isFeatureOn()) return true
    merge({ connectionEnabled, ...WITHOUT_DEVICE })
    if (connectionEnabled) client.setFeatureEnabled(false)
    else client.disconnect(...CLOSE.switchedOff)
    return false
  }

  function ensureOfficeBookWsConnected(reason = 'ensure'): boolean {
    if (!mayConnect()) return false
    if (!ports.isOnline()) {
      leaveNetwork()
      return false
    }
    if (!state.needEnable || state.deviceState !== 'available' || client.isRemoteKickedOffline()) return false
    if (['open', 'connecting'].includes(client.getStatus())) return true
    const identity = ports.identity()
    if (!identity.userId) return false
    const isAccepted = client.connect(identity)
    if (!isAccepted) console.warn('[mentra] ws connect skipped', reason)
    return isAccepted
  }

  async function checkOfficeBookWsNeedEnable(reason = 'check-ws-need-enable'): Promise<void> {
    const own = (generation += 1)
    if (!mayConnect()) return
    merge({ connectionEnabled: true, deviceState: 'checking' })
    try {
      const needEnable = await ports.needsLink(ports.identity().userId)
      if (own !== generation) return
      merge({ needEnable, deviceState: needEnable ? 'available' : 'unavailable' })
      if (needEnable) ensureOfficeBookWsConnected(reason)
      else client.disconnect(...CLOSE.noDevice)
    } catch (error) {
      if (own !== generation) return
      console.error('[mentra] checkWsNeedEnable failed', errorMessage(error))
      merge(WITHOUT_DEVICE)
      client.disconnect(...CLOSE.checkFailed)
    }
  }

  function startRetries(): void {
    retryTimer ??= setInterval(() => {
      if (!['open', 'connecting'].includes(client.getStatus())) ensureOfficeBookWsConnected('startup-retry')
    }, RETRY_MS)
  }

  function stopRetries(): void {
    clearInterval(retryTimer)
    retryTimer = undefined
  }

  function follow(reason: string): void {
    const connectionEnabled = ports.isSwitchedOn()
    if (ports.isFeatureOn() && connectionEnabled) {
      startRetries()
      void checkOfficeBookWsNeedEnable(reason)
      return
    }
    generation += 1
    stopRetries()
    merge({ connectionEnabled, ...WITHOUT_DEVICE })
    const close: readonly [number, string] = connectionEnabled ? CLOSE.featureOff : CLOSE.switchedOff
    client.disconnect(...close)
  }

  function applyFeature({ enabled }: { enabled: boolean }): void {
    client.setFeatureEnabled(enabled)
    follow('feature-enabled')
  }

  function startOfficeBookWsAutostart(): void {
    if (watchers.length) return void checkOfficeBookWsNeedEnable('autostart-refresh')
    const network = new AbortController()
    merge(getOfficeBookWsState())
    watchers = [
      client.onStatus((wsStatus) => merge({ wsStatus })),
      ports.watchSwitch(() => follow('office-book-connection-enabled')),
      ports.watchFeature(applyFeature),
      () => network.abort(),
    ]
    addEventListener('online', () => void checkOfficeBookWsNeedEnable('network-online'), { signal: network.signal })
    addEventListener('offline', leaveNetwork, { signal: network.signal })
    applyFeature({ enabled: ports.isFeatureOn() })
  }

  function stopOfficeBookWsAutostart(): void {
    generation += 1
    stopRetries()
    for (const stop of watchers) stop()
    watchers = []
    client.disconnect(...CLOSE.autostartStop)
    merge({ wsStatus: client.getStatus(), connectionEnabled: ports.isSwitchedOn(), ...WITHOUT_DEVICE })
  }

  /** What the user asks for himself also brings a link back that the gateway has put offline. */
  async function connectOfficeBookWsManually(): Promise<boolean> {
    if (!ports.isOnline()) {
      leaveNetwork()
      return false
    }
    await checkOfficeBookWsNeedEnable('manual-connect')
    const identity = ports.identity()
    if (!state.needEnable || state.deviceState !== 'available') return false
    if (identity.userId) return client.connect(identity, { force: true })
    console.warn('[mentra] ws connect skipped: userId empty')
    return false
  }

  function subscribeOfficeBookWsState(listener: Listener): () => void {
    listeners.add(listener)
    listener(getOfficeBookWsState())
    return () => listeners.delete(listener)
  }

  return {
    startOfficeBookWsAutostart,
    stopOfficeBookWsAutostart,
    getOfficeBookWsState,
    subscribeOfficeBookWsState,
    connectOfficeBookWsManually,
  }
}

export const {
  startOfficeBookWsAutostart,
  stopOfficeBookWsAutostart,
  getOfficeBookWsState,
  subscribeOfficeBookWsState,
  connectOfficeBookWsManually,
} = createOfficeBookWsAutostart({
  client: mentraWs,
  identity: getMentraWsIdentity,
  isOnline: () => navigator.onLine,
  isFeatureOn: isMentraVidiEnabled,
  watchFeature: (listener) => shell.on('mentra-vidi-feature-config-changed', (_event, config) => listener(config)),
  isSwitchedOn: readOfficeBookConnectionEnabled,
  watchSwitch: watchOfficeBookConnectionEnabled,
  needsLink,
})

beforeLogout(() => {
  mentraWs.disconnect(...CLOSE.logout)
  stopOfficeBookWsAutostart()
})

async function needsLink(userId: string): Promise<boolean> {
  if (!userId) return false
  const reply = await cloudHttpClient.post(rendererConfig.URL_MENTRA_CHAT.checkWsNeedEnable, { userId })
  return !!fieldsOf(reply.data).data
}
