import { IdEventEmitter } from '../../base/event/id_event_emitter.ts'
import { decodeAnswer } from './fusion_note_utils.ts'
import { FusionHostApi } from './host_api.ts'
import { pageTextToHtml } from './page_text.ts'

export interface ResourceRequest {
  readonly type: 'image' | 'txt'
  readonly objectName: string
  readonly relativeKey?: string
  /** The page that waits for it. */
  readonly idx?: number
  /** Gets a picture's address or a text's HTML; nothing when the host does not have the file. */
  readonly callback?: (data: string | undefined) => void
}

/** The one queue through which the files of pages are fetched from the host. */
export class PageResourceLoader extends IdEventEmitter<{ pageRendered: [{ pageIdx: number }] }> {
  private readonly renderLimit: boolean
  private cacheData: ResourceRequest[] = []
  private running = new Set<ResourceRequest>()
  /** Addresses of pictures by object name. Texts change, so they are asked for each time. */
  private readonly cacheDataMap = new Map<string, string>()
  /** Pages that are laid out and not yet announced. */
  private readonly laidOut = new Set<number>()

  constructor(renderLimit: boolean) {
    super()
    this.renderLimit = renderLimit
  }

  /** A picture that was fetched before is delivered within this call. */
  addCache(request: ResourceRequest): string {
    const known = request.type === 'image' ? this.cacheDataMap.get(request.objectName) : undefined
    if (known) request.callback?.(known)
    else this.cacheData.push(request)
    this.exec()
    return this.generateUuid()
  }

  exec(): void {
    while (!this.renderLimit || !this.running.size) {
      const request = this.cacheData.shift()
      if (!request) return
      void this.serve(request)
    }
  }

  /** A page is announced once its layout is done and all that it asked for has been served. */
  updateSinglePageFlag(isLaidOut: boolean, pageIdx: number): void {
    if (isLaidOut) this.laidOut.add(pageIdx)
    else this.laidOut.delete(pageIdx)
    this.announce(pageIdx)
  }

  /** Answers that are still on their way reach nobody afterwards: their page is no longer the one that is shown. */
  clearCache(all = false): void {
    this.cacheData = []
    this.running = new Set()
    this.laidOut.clear()
    if (all) this.cacheDataMap.clear()
  }

  /** With a letter in front, or `#id` would be no valid selector. */
  generateUuid(): string {
    return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
      const digit = Math.floor(Math.random() * 16)
      return `a${(place === 'x' ? digit : (digit & 3) | 8).toString(16)}`
    })
  }

  private async serve(request: ResourceRequest): Promise<void> {
    const { type, objectName, idx } = request
    this.running.add(request)
    const data = (type === 'image' && this.cacheDataMap.get(objectName)) || (await askHost(request))
    if (!this.running.has(request)) return
    try {
      if (data && type === 'image') this.cacheDataMap.set(objectName, data)
      request.callback?.(data && type === 'txt' ? pageTextToHtml(data) : data || undefined)
    } catch (error) {
      console.error('[page_resources] a resource could not be shown', objectName, error)
    }
    this.running.delete(request)
    if (idx !== undefined) this.announce(idx)
    this.exec()
  }

  private announce(pageIdx: number): void {
    const isWaiting = [...this.running, ...this.cacheData].some(({ idx }) => idx === pageIdx)
    if (!isWaiting && this.laidOut.delete(pageIdx)) this.emit('pageRendered', { pageIdx })
  }
}

async function askHost({ type, objectName, relativeKey, idx }: ResourceRequest): Promise<string> {
  try {
    const request = { type, objectName, key: relativeKey, pageIdx: idx, relativeKey }
    return decodeAnswer((await FusionHostApi.MCEAPI.getLocalData?.(request)) ?? '')
  } catch (error) {
    console.info('[page_resources] the host has no answer', objectName, error)
    return ''
  }
}
