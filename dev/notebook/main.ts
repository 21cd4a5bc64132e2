/**
 * Opens the program on a virtual desktop of its own, and a made-up notebook beside it. The two share a private network
 * that ends at this computer.
 *
 *     npm run notebook               then one of these lines at a time:
 *     cast [0|1|2]                   looks for the computer and shows it the screen, in that form of the stream
 *     stop | silent                  ends the cast; says nothing any more
 *     usb [KMRA1]                    plugs a notebook with that serial in; without one unplugs it
 *     turn | sound | record          turns the screen; plays a tune; says that it records
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join, resolve } from 'node:path'
import { makeNetwork } from './network.ts'
import { UsbPrograms } from './usb_programs.ts'

const root = resolve(import.meta.dirname, '../..')
const network = await makeNetwork()
const usbFolder = join(root, '.run/notebook/usb')
UsbPrograms.install(usbFolder, `${process.execPath} ${join(import.meta.dirname, 'cable.ts')}`)
process.env.STRIVO_USB_FOLDER = usbFolder
process.env.STRIVO_MIRROR_HOST = ''
const [enter, ...where] = network.computer
const program = spawn(
  enter,
  [...where, process.execPath, join(root, 'scripts/start.ts'), '--desktop', '--copy', 'notebook'],
  {
    stdio: ['ignore', 'inherit', 'inherit'],
  },
)
const [enterOther, ...whereOther] = network.notebook
const notebook = spawn(enterOther, [...whereOther, process.execPath, join(import.meta.dirname, 'cast.ts')], {
  stdio: 'inherit',
})
console.log(`[notebook] real mouse and keys: ${[enter, ...where].join(' ')} xdotool …`)
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => program.kill('SIGTERM'))
await once(program, 'exit')
notebook.kill()
network.close()
