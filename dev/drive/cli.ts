/**
 * Drives the running program from a shell; elements as in driver.ts.
 *
 *     npx node dev/drive/cli.ts windows
 *     npx node dev/drive/cli.ts capture main /tmp/main.png
 *     npx node dev/drive/cli.ts click main 'text=新建'      also: text, find, wait, type, insert, press, choose
 *     npx node dev/drive/cli.ts ask openWindow '{"name":"personalCenter"}'      any method of the bridge
 *
 * `--app FOLDER`, or `DRIVEN_APP`, names the application-data folder of a copy other than that of `npm start`.
 */
import { parseArgs } from 'node:util'
import { SELFTEST_BRIDGE_METHODS } from '../../src/base/selftest.ts'
import { ATTEMPT_MS, START_MS } from '../time_limits.ts'
import { connect, type Driver, type DrivenWindow } from './driver.ts'

const WINDOW_COMMANDS: Record<string, (window: DrivenWindow, ...args: string[]) => Promise<unknown>> = {
  text: (window) => window.text(),
  find: (window, query = '') => window.find(query),
  wait: (window, query = '') => window.wait(query),
  click: (window, query = '') => window.click(query),
  type: (window, query = '', text = '') => window.type(query, text),
  insert: (window, text = '') => window.insert(text),
  press: (window, key = '', modifiers = '') => window.press(key, modifiers),
  choose: (window, path = '') => window.choose(path),
  capture: (window, file = 'window.png') => window.capture(file),
}

const { values, positionals } = parseArgs({ options: { app: { type: 'string' } }, allowPositionals: true })
// what is waited for or pictured may be a program that has only just been started
const patience = ['wait', 'capture'].includes(positionals[0] ?? '') ? START_MS : ATTEMPT_MS
const driver = await connect(values.app ?? process.env.DRIVEN_APP, patience)
try {
  const answer = await run(driver, positionals)
  if (answer !== undefined) console.log(typeof answer === 'string' ? answer : JSON.stringify(answer, null, 2))
} finally {
  driver.close()
}

async function run(program: Driver, [command = 'windows', ...args]: readonly string[]): Promise<unknown> {
  if (command === 'windows') return program.windows()
  if (command === 'ask') {
    const method = SELFTEST_BRIDGE_METHODS.find((name) => name === args[0])
    if (!method) throw new Error(`the bridge has no method ${args[0]}: ${SELFTEST_BRIDGE_METHODS.join(', ')}`)
    return program.ask(method, JSON.parse(args[1] ?? '{}') as never)
  }
  const act = WINDOW_COMMANDS[command]
  if (!act) throw new Error(`no such command: ${command}`)
  const [name = 'main', ...rest] = args
  return act(await program.window(name, patience), ...rest)
}
