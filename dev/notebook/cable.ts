/** The cast of a notebook on the cable, as adb would bring it: from this computer, in the plainest form. */
import { connectTo } from './notebook.ts'
import { Screen } from './screen.ts'

const screen = await Screen.open()
const cable = await connectTo({ port: 43002, host: '127.0.0.1' })
await screen.show(cable, 0)
