/** Reaches a notebook that hangs on a USB cable, through the program adb. */
import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { logger } from '../base/node/logger.ts'
import { MirrorPorts } from './mirror_ports.ts'

/** A server of our own, so that no other program's adb is disturbed. */
const SERVER_PORT = '43301'
const COMMAND_MS = 20_000
const SERVICE = 'com.corvane.slatebeam/.service.CastService'
const ACTION = 'com.corvane.Slatebeam.ADB.Remote'
const FORWARDED = `tcp:${MirrorPorts.ADB_PORT_TCP}`

export class Adb {
  private readonly program: string
  /** How the notebook that was found last wants its cast service to be called. */
  private readonly devices = { startservice: 'startservice', proxy: 'proxy', serial: [] as readonly string[] }

  constructor(folder: string) {
    this.program = join(folder, 'adb.exe')
  }

  /** The serials of the notebooks that are plugged in; undefined when adb cannot tell. */
  async adbDevices(): Promise<readonly string[] | undefined> {
    const listing = await this.run('devices')
    if (listing === undefined) return undefined
    const { devices } = this
    const first = listing.match(/KMRA\S*/g) ?? []
    const second = listing.match(/KMRB\S*/g) ?? []
    if (first.length) Object.assign(devices, { startservice: 'startservice', proxy: '' })
    else if (second.length) Object.assign(devices, { startservice: 'start-service', proxy: 'proxy' })
    const notebooks = first.length ? first : second
    const [serial] = notebooks
    // with a phone beside it adb wants to know which one is meant
    const isAlone = (listing.match(/^\S+\t/gm) ?? []).length < 2
    devices.serial = isAlone || !serial ? [] : ['-s', serial]
    return notebooks
  }

  /** Brings connections to the notebook's own port to this computer. */
  async adbReverseMirror(): Promise<boolean> {
    return (await this.run(...this.devices.serial, 'reverse', FORWARDED, FORWARDED)) !== undefined
  }

  adbStartCast(): Promise<boolean> {
    return this.callService('START_CAST')
  }

  adbStopCast(): Promise<boolean> {
    return this.callService('STOP_CAST')
  }

  async endServer(): Promise<void> {
    await this.run('kill-server')
  }

  private async callService(action: string): Promise<boolean> {
    const { serial, proxy, startservice } = this.devices
    const call = [...(proxy ? [proxy] : []), 'am', startservice, '-n', SERVICE, '-a', `${ACTION}.${action}`]
    return (await this.run(...serial, 'shell', ...call)) !== undefined
  }

  /** What the command has written; undefined when it has failed. */
  private run(...args: readonly string[]): Promise<string | undefined> {
    return new Promise((resolve) => {
      const all = ['-P', SERVER_PORT, ...args]
      execFile(this.program, all, { timeout: COMMAND_MS, windowsHide: true }, (error, output, errorOutput) => {
        if (error) logger.warn(`[mirror] adb ${args.join(' ')}:`, error.message)
        else if (errorOutput) logger.warn(`[mirror] adb ${args.join(' ')}:`, errorOutput)
        resolve(error ? undefined : output)
      })
    })
  }
}
