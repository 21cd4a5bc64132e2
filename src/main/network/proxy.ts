/**
 * The proxy that the user has set for pages and core. Changes are queued, and undone when one of their steps fails.
 */
import { randomBytes } from 'node:crypto'
import type { ProxySetting } from '../../base/core_events.ts'
import { ipcClient } from '../../base/ipc/ipc_client.ts'
import { logger } from '../../base/node/logger.ts'
import { getProxySavePath, readProxyFile, writeProxyFile } from '../../base/node/proxy_store.ts'
import type { ProxyInfo } from '../../base/page_records.ts'
import type { Upstream } from '../shell/upstream.ts'
import { mainReady } from '../main_context.ts'

const NO_PROXY: ProxyInfo = { userId: '', type: 'none', host: '', port: '', username: '', password: '' }

interface ProxyOutlets {
  /** Sends all pages that way from now on; their open connections end. */
  apply(upstream: Upstream | undefined): void | Promise<void>
  tellCore(info: ProxySetting): void
  readonly file: string
}

interface ProxyTest {
  readonly id: string
  readonly startedVersion: number
  readonly previousProxyInfo: ProxyInfo | undefined
}

export class ProxySettings {
  private currentProxyInfo: ProxyInfo | undefined
  /** Rises with each save or removal, so that a late restore sees that the setting has changed. */
  private proxyStateVersion = 0
  private proxyOperationQueue: Promise<unknown> = Promise.resolve()
  private activeProxyTest: ProxyTest | undefined
  private readonly outlets: ProxyOutlets

  constructor(outlets: ProxyOutlets) {
    this.outlets = outlets
  }

  async loadProxy(): Promise<ProxyInfo | undefined> {
    try {
      const info = await readProxyFile(this.outlets.file)
      if (info) logger.info('proxy', maskProxyInfo(info))
      return info
    } catch (error) {
      logger.error('读取代理配置失败', error)
      return undefined
    }
  }

  saveProxy(info: ProxyInfo): Promise<void> {
    return this.enqueueProxyOperation(() => this.store(info))
  }

  deleteProxy(): Promise<void> {
    return this.enqueueProxyOperation(() => this.store(undefined))
  }

  /** Uses a proxy for a moment, without storing it or telling the core; gives the id that ends the test. */
  testProxy(info: ProxyInfo): Promise<string> {
    return this.enqueueProxyOperation(async () => {
      if (this.activeProxyTest) throw new Error('proxy test already in progress')
      const id = `${Date.now()}-${BigInt(`0x${randomBytes(8).toString('hex')}`).toString(36)}`
      const startedVersion = this.proxyStateVersion
      const previousProxyInfo = this.currentProxyInfo ?? (await this.loadProxy())
      await this.applyAllWindowProxy(info)
      this.activeProxyTest = { id, startedVersion, previousProxyInfo }
      return id
    })
  }

  /** False when that test is over, or the setting was changed meanwhile and stays. */
  restoreProxyAfterTest(testId: string): Promise<boolean> {
    return this.enqueueProxyOperation(async () => {
      const test = this.activeProxyTest
      if (test?.id !== testId) return false
      this.activeProxyTest = undefined
      if (test.startedVersion !== this.proxyStateVersion) return false
      await this.applyAllWindowProxy(test.previousProxyInfo)
      return true
    })
  }

  /** For a window whose page is about to load. All windows share one way out, so an unchanged one stays untouched. */
  setWindowProxy(): Promise<void> {
    return this.enqueueProxyOperation(async () => {
      if (this.currentProxyInfo) return
      const info = await this.loadProxy()
      if (info) await this.applyAllWindowProxy(info)
    })
  }

  private enqueueProxyOperation<T>(operation: () => Promise<T>): Promise<T> {
    const result = this.proxyOperationQueue.then(operation)
    this.proxyOperationQueue = result.catch(() => undefined) // its caller hears of it
    return result
  }

  private async applyAllWindowProxy(info: ProxyInfo | undefined): Promise<void> {
    const previous = this.currentProxyInfo
    try {
      await this.outlets.apply(upstreamOf(info))
      this.currentProxyInfo = info
    } catch (error) {
      logger.error('[proxy] the way out stays as it was', maskProxyInfo(info), maskProxyInfo(previous), error)
      await Promise.resolve(this.outlets.apply(upstreamOf(previous))).catch((second: unknown) => {
        logger.error('[proxy] not everything could be put back', second)
      })
      throw error
    }
  }

  private async store(info: ProxyInfo | undefined): Promise<void> {
    const { file } = this.outlets
    const previous = await this.loadProxy()
    this.activeProxyTest = undefined
    await this.applyAllWindowProxy(info)
    try {
      if (info) logger.info('保存代理', file, maskProxyInfo(info))
      await writeProxyFile(info, file)
      this.outlets.tellCore(toSetting(info ?? NO_PROXY))
      this.proxyStateVersion++
    } catch (error) {
      logger.error('[proxy] the setting could not be stored', maskProxyInfo(info), error)
      await this.rollBack(previous)
      throw error
    }
  }

  private async rollBack(previous: ProxyInfo | undefined): Promise<void> {
    const steps = [() => writeProxyFile(previous, this.outlets.file), () => this.applyAllWindowProxy(previous)]
    for (const step of steps) {
      await step().catch((error: unknown) => logger.error('[proxy] not everything could be put back', error))
    }
  }
}

/** Undefined is the direct way. */
function upstreamOf(info: ProxyInfo | undefined): Upstream | undefined {
  const type = String(info?.type ?? '').toLowerCase()
  if (!info?.host || !info.port || (type !== 'http' && type !== 'socks')) return undefined
  const { host, port, username, password } = info
  return { type, host, port: Number(port), username, password }
}

/** What a log may show of it. */
function maskProxyInfo(info: ProxyInfo | undefined) {
  if (!info) return null
  const { userId, type, host, port, username, password } = info
  return { userId, type, host, port, hasUsername: Boolean(username), hasPassword: Boolean(password) }
}

const toSetting = (info: ProxyInfo): ProxySetting => ({ ...info, port: String(info.port) })

export const proxySettings = new ProxySettings({
  apply: async (upstream) => (await mainReady).shell.proxy.use(upstream),
  tellCore: (info) => ipcClient.send('update_proxy', info),
  get file() {
    return getProxySavePath()
  },
})

export const loadProxy = () => proxySettings.loadProxy()
