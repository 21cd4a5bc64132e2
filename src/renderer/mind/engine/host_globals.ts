export interface ContextMenuRequest {
  /** 1 when several nodes are selected, else 0. */
  readonly type: number
  readonly x: number
  readonly y: number
  readonly isRoot: boolean
}

/** `EXT_API`: what the engine calls on its host. */
interface MindHostApi {
  setPwBmp(bitmap: string): void
  scaleAndOffset(scale: number, x: number, y: number): void
  scaleOrMove(): void
  getHistoryData(state: { currentIndex: number; historyLength: number }): void
  getScaleValue(percent: number): void
  contextMenu(request: ContextMenuRequest): void
  setContainerHeight(height: number): void
}

/** `Quillet_MindMap`: the notebook's app, which takes the results that a desktop host gets as return values. */
interface DeviceReceiver extends MindHostApi {
  updateData(): void
  onGetImg(dataUrl: string): void
  onExportWordNote(json: string): void
  onGetMarkDown(markdown: string): void
  onGetJsonAndImg(tag: number, json: string, dataUrl: string): void
  onGetData(isFinish: number, json: string, title: string, abstract: string): void
}

/** Hosts count zoom in percent, and their 100 is the scale 0.5. */
export const PERCENT_PER_SCALE = 200

declare global {
  interface Window {
    EXT_API?: Partial<MindHostApi>
    Quillet_MindMap?: Partial<DeviceReceiver>
  }
}
