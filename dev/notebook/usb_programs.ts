/** Stand-ins for adb and the program that watches the USB ports; neither comes with this project. */
import { appendFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export class UsbPrograms {
  private readonly folder: string

  /** Writes them into the folder. `cast` is what the notebook does when it is told to start. */
  static install(folder: string, cast = 'true'): UsbPrograms {
    const programs = new UsbPrograms(folder)
    const script = (name: string, text: string) =>
      writeFileSync(join(folder, name), `#!/bin/sh\n${text}\n`, { mode: 0o755 })
    mkdirSync(folder, { recursive: true })
    for (const file of ['listing', 'calls', 'reports']) writeFileSync(join(folder, file), '')
    script('usb_watch', `exec tail -n 0 -f "${join(folder, 'reports')}"`)
    script(
      'adb.exe',
      `cd "${folder}"
case "$*" in
  *devices) cat listing ;;
  *START_CAST) ${cast} >/dev/null 2>&1 & echo $! > cast ;;
  *STOP_CAST | *kill-server) [ -s cast ] && kill $(cat cast) 2>/dev/null; : > cast ;;
esac
echo "$*" >> calls`,
    )
    return programs
  }

  constructor(folder: string) {
    this.folder = folder
  }

  /** From now on these hang on the computer; the watcher reports the change. */
  plug(...serials: readonly string[]): void {
    const lines = serials.map((serial) => `${serial}\tdevice\n`)
    writeFileSync(join(this.folder, 'listing'), `List of devices attached\n${lines.join('')}`)
    appendFileSync(join(this.folder, 'reports'), `usb ${serials.length ? 'arrival' : 'remove'} PID_1234#serial#`)
  }

  /** What adb has been asked for, a line each. */
  get calls(): string {
    return readFileSync(join(this.folder, 'calls'), 'utf8')
  }
}
