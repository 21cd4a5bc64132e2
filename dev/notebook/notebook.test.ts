import { type ChildProcess, spawn } from 'node:child_process'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { START_MS } from '../time_limits.ts'
import { canMakeNetwork, COMPUTER_ADDRESS, makeNetwork, type PrivateNetwork } from './network.ts'

let network: PrivateNetwork | undefined
let program: ProgramProcess | undefined
let notebook: ChildProcess | undefined

afterEach(async () => {
  await program?.remove()
  notebook?.kill()
  network?.close()
})

test.skipIf(!canMakeNetwork())('a notebook is shown on the whole screen while the mirror window is open', async () => {
  network = await makeNetwork()
  program = new ProgramProcess('http://127.0.0.1:9', { machine: network.computer })
  program.setVariable('STRIVO_MIRROR_HOST', '')
  program.start()
  const [enter, ...where] = network.notebook
  const { stdin, stdout } = (notebook = spawn(enter, [
    ...where,
    process.execPath,
    join(import.meta.dirname, 'cast.ts'),
  ]))
  let said = ''
  stdout?.on('data', (text: Buffer) => (said += text.toString()))
  const windows = () => program?.windows()
  const inPage = (expression: string) => program?.evaluate('mirror', expression)

  await expect.poll(windows, { timeout: START_MS }).toContain('login')
  await program.evaluate('login', `shell.send('mirror')`)
  await expect.poll(windows).toContain('mirror')
  await expect.poll(() => inPage('document.body.innerText')).toContain(COMPUTER_ADDRESS)
  await expect.poll(() => said).toContain('ready')
  stdin?.write('cast 2\n')
  await expect.poll(() => inPage('document.querySelector("canvas")?.width')).toBe(1404)
  await expect.poll(() => inPage('[innerWidth, innerHeight].join()')).toBe('1920,1080')

  await inPage('shell.close()')
  await expect.poll(() => said).toContain('the computer has ended the cast')
  await expect.poll(windows).toEqual(['login'])
})
