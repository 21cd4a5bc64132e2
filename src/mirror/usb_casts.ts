/** Starts the cast of a notebook as soon as it is plugged in, without a step on the notebook. */
import { Adb } from './adb.ts'
import { UsbWatchProcess } from './usb_watch.ts'

const SETTLE_MS = 1000

export class UsbCasts {
  private readonly adb: Adb
  private readonly usbWatchProcess: UsbWatchProcess
  private readonly isMirror: () => boolean
  private hasServer = false
  private timer: NodeJS.Timeout | undefined

  /** `folder` holds adb and the program that watches the USB ports. */
  constructor(folder: string, isMirror: () => boolean) {
    this.adb = new Adb(folder)
    this.usbWatchProcess = new UsbWatchProcess(folder)
    this.isMirror = isMirror
  }

  start(): void {
    for (const event of ['arrival', 'remove'] as const) this.usbWatchProcess.on(event, () => this.onChange())
    this.usbWatchProcess.start()
    void this.onDevice()
  }

  /** Tells the notebook to end its cast, wherever that runs over. */
  async stopCast(): Promise<void> {
    if (this.hasServer) await this.adb.adbStopCast()
  }

  async stop(): Promise<void> {
    clearTimeout(this.timer)
    this.usbWatchProcess.stop()
    if (this.hasServer) await this.adb.endServer()
  }

  /** adb takes some time to notice what has changed, and is quicker when it starts anew. */
  private onChange(): void {
    clearTimeout(this.timer)
    if (this.hasServer) void this.adb.endServer()
    this.timer = setTimeout(() => void this.onDevice(), SETTLE_MS)
  }

  private async onDevice(): Promise<void> {
    const serials = await this.adb.adbDevices()
    this.hasServer ||= serials !== undefined
    if (!serials?.length || this.isMirror()) return
    if (await this.adb.adbReverseMirror()) await this.adb.adbStartCast()
  }
}
