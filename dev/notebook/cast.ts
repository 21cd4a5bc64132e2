/** The notebook of `npm run notebook`; it takes its orders line by line. */
import type { Socket } from 'node:net'
import { createInterface } from 'node:readline'
import { delay } from '../../src/base/async.ts'
import { COMPUTER_ADDRESS, NOTEBOOK_ADDRESS } from './network.ts'
import { type FrameFormat, Notebook } from './notebook.ts'
import { Screen } from './screen.ts'
import { UsbPrograms } from './usb_programs.ts'
import { PART_SECONDS, tune } from './tune.ts'

const KEEPALIVE_MS = 10_000

const notebook = await Notebook.start(NOTEBOOK_ADDRESS, '255.255.255.255')
const screen = await Screen.open()
const say = (text: string) => console.log(`[notebook] ${text}`)
let frames: Socket | undefined
let app: string | undefined
let isSilent = false

notebook.onMessage = ({ req, rsp, data }) => {
  if (rsp === 'kickout') say('the computer has ended the cast')
  if (req === 'touch') screen.touch(data ?? {})
}
setInterval(() => {
  if (frames && !frames.destroyed && !isSilent) notebook.send({ id: 0, req: 'keepalive' })
}, KEEPALIVE_MS)

const ORDERS: Readonly<Record<string, (argument: string) => Promise<void> | void>> = {
  async cast(argument) {
    const format = Number(argument || 2) as FrameFormat
    const { data } = await notebook.find(format)
    say(`found ${JSON.stringify(data)}`)
    await notebook.ask('startcast', { clientVersion: format })
    isSilent = false
    frames = await notebook.openFrames(String(data?.['ip']))
    void screen.show(frames, format, (y) => notebook.send({ req: 'magnify', data: { y, action: 1, app } }))
  },
  stop: () => void notebook.ask('stopcast'),
  silent: () => void (isSilent = true),
  turn: () => void (screen.isTurned = !screen.isTurned),
  /** The first kind, the second one, or none. */
  usb: (argument) => new UsbPrograms(process.env.STRIVO_USB_FOLDER ?? '').plug(...(argument ? [argument] : [])),
  record: () => void (app = app ? undefined : 'record'),
  async sound() {
    const speaker = await notebook.openSound(COMPUTER_ADDRESS)
    for (const part of tune()) {
      speaker.write(part)
      await delay(PART_SECONDS * 1000)
    }
    speaker.end()
  },
}

say('ready')
for await (const line of createInterface(process.stdin)) {
  const [order = '', argument = ''] = line.trim().split(' ')
  const obey = Object.hasOwn(ORDERS, order) ? ORDERS[order] : undefined
  if (!obey) say(`orders: ${Object.keys(ORDERS).join(', ')}`)
  else Promise.resolve(obey(argument)).catch((error: unknown) => say(`${order}: ${String(error)}`))
}
