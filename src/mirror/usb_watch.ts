import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import { logger } from '../base/node/logger.ts'

const START_MS = 1000

/** Runs the program that reports what is plugged in and out, and starts it again whenever it ends. */
export class UsbWatchProcess extends EventEmitter<{ arrival: [serial: string]; remove: [serial: string] }> {
  private readonly program: string
  private child: ChildProcess | undefined
  private timer: NodeJS.Timeout | undefined

  constructor(folder: string) {
    super()
    this.program = join(folder, 'usb_watch')
  }

  start(): void {
    this.timer = setTimeout(() => this.run(), START_MS)
  }

  stop(): void {
    clearTimeout(this.timer)
    this.child?.removeAllListeners('exit')
    this.child?.kill()
  }

  private run(): void {
    const child = spawn(this.program, ['open'], { stdio: ['ignore', 'pipe', 'pipe'], windowsHide: true })
    this.child = child
    child.stdout.setEncoding('utf8').on('data', (text: string) => this.report(text))
    child.stderr.on('data', (text: Buffer) => logger.warn('[mirror] usb_watch:', text.toString()))
    // without the program notebooks are found over the network only
    child.on('error', (error) => logger.warn('[mirror] usb_watch cannot be started:', error.message))
    child.on('exit', (code) => {
      logger.info('usb watch process exited with code', code)
      this.start()
    })
  }

  /** A report need not end its line. */
  private report(text: string): void {
    const event = text.includes('usb arrival') ? 'arrival' : text.includes('usb remove') ? 'remove' : undefined
    if (!event) return
    for (const line of text.split('\n')) {
      this.emit(event, line.slice(line.lastIndexOf('PID') + 9, line.lastIndexOf('#')))
    }
  }
}
