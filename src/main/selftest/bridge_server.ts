import { rmSync, writeFileSync } from 'node:fs'
import {
  SELFTEST_BRIDGE_METHODS,
  type SelftestBridgeDescriptor,
  type SelftestMethod,
  type SelftestPathInfo,
} from '../../base/selftest.ts'
import { logger } from '../../base/node/logger.ts'
import { NamedPipeServerChannel } from '../../base/node/message_channels/server_channel.ts'
import { renameWhenFreeSync } from '../../base/node/whole_file.ts'
import { fieldsOf } from '../../base/is_record.ts'
import type { MainSelftestService } from './selftest_service.ts'
import { normalizeInputText, type Params } from './values.ts'

type SelftestReply =
  | { readonly id: string; readonly ok: true; readonly result: unknown }
  | { readonly id: string; readonly ok: false; readonly error: { readonly message: string } }

/** Answers drivers on a local socket, which "bridge.json" names. */
export class SelftestBridgeServer {
  private readonly service: MainSelftestService
  private readonly paths: SelftestPathInfo
  private readonly descriptor: SelftestBridgeDescriptor
  private readonly channel: NamedPipeServerChannel
  private isStarted = false

  constructor(service: MainSelftestService, paths: SelftestPathInfo) {
    this.service = service
    this.paths = paths
    this.descriptor = {
      version: 1,
      path: paths.bridgeSocketPath,
      pid: process.pid,
      startedAt: Date.now(),
      methods: SELFTEST_BRIDGE_METHODS,
    }
    this.channel = new NamedPipeServerChannel(paths.bridgeSocketPath)
  }

  start(): void {
    if (this.isStarted) return
    this.cleanupUnixSocket()
    this.channel.on('data', (clientId, text) => void this.handleRequest(clientId, text))
    this.channel.start()
    this.persistDescriptor()
    this.isStarted = true
    logger.info('[selftest] bridge server started', this.paths.bridgeSocketPath)
  }

  stop(): void {
    if (!this.isStarted) return
    this.channel.stop()
    rmSync(this.paths.bridgeManifestPath, { force: true })
    this.cleanupUnixSocket()
    this.isStarted = false
  }

  /** Drivers look for it all the time, and must never read half of it. */
  persistDescriptor(): void {
    const { bridgeManifestPath } = this.paths
    writeFileSync(`${bridgeManifestPath}.new`, JSON.stringify(this.descriptor, null, 2))
    renameWhenFreeSync(`${bridgeManifestPath}.new`, bridgeManifestPath)
  }

  cleanupUnixSocket(): void {
    if (process.platform !== 'win32') rmSync(this.paths.bridgeSocketPath, { force: true })
  }

  async handleRequest(clientId: string, text: string): Promise<void> {
    let id = `req-${Date.now()}`
    try {
      const request = JSON.parse(text) as { id: unknown; method: unknown; params: unknown }
      if (typeof request.id === 'string' && request.id) id = request.id
      const method = typeof request.method === 'string' ? request.method : ''
      this.reply(clientId, { id, ok: true, result: await this.dispatch(method, fieldsOf(request.params)) })
    } catch (error) {
      const message =
        error instanceof Error ? error.message : normalizeInputText(error ?? 'unknown selftest bridge error')
      this.reply(clientId, { id, ok: false, error: { message } })
    }
  }

  reply(clientId: string, reply: SelftestReply): void {
    try {
      this.channel.send(clientId, JSON.stringify(reply))
    } catch (error) {
      logger.error('[selftest] bridge reply failed', error)
    }
  }

  async dispatch(method: string, params: Params): Promise<unknown> {
    const { service, descriptor } = this
    const operations: Record<SelftestMethod, () => unknown> = {
      ping: () => ({ ok: true, pid: descriptor.pid, startedAt: descriptor.startedAt }),
      listWindows: () => service.listWindows(),
      getPaths: () => service.getPaths(),
      captureContextMenu: () => service.captureContextMenu(),
      clickContextMenuItem: () => service.clickContextMenuItem(params),
      captureHtml: () => service.captureWindowHtml(params),
      captureElements: () => service.captureWindowElements(params),
      captureText: () => service.captureWindowText(params),
      captureScreenshot: () => service.captureWindowScreenshot(params),
      captureSnapshot: () => service.captureWindowSnapshot(params),
      openWindow: () => service.openSelftestWindow(params),
      resizeWindow: () => service.resizeSelftestWindow(params),
      click: () => service.performWindowClick(params),
      clickElement: () => service.performWindowClickElement(params),
      clearElement: () => service.performWindowClearElement(params),
      inspectElement: () => service.inspectWindowElement(params),
      scroll: () => service.performWindowScroll(params),
      pressKey: () => service.performWindowPressKey(params),
      typeText: () => service.performWindowTypeText(params),
    }
    const operation = Object.hasOwn(operations, method) ? operations[method as SelftestMethod] : undefined
    if (!operation) throw new Error(`unknown selftest bridge method: ${method}`)
    return operation()
  }
}
