import { execFile, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { until } from './driver.ts'
import { ATTEMPT_MS, START_MS } from '../time_limits.ts'

export interface InputMethod {
  /** For the programs in which somebody types with it. */
  readonly variables: Readonly<Record<string, string>>
  /** Whether it gets the keys of the field that has the focus; a program's first ones come too early for it. */
  isActive(): Promise<boolean>
  close(): void
}

const FILES = {
  profile: `[Groups/0]
Name=Default
Default Layout=us
DefaultIM=pinyin
[Groups/0/Items/0]
Name=keyboard-us
[Groups/0/Items/1]
Name=pinyin
[GroupOrder]
0=Default
`,
  // with its first "n" the helper reads its tables of strokes, and on a busy computer holds all keys for a second
  config: '[Behavior]\nActiveByDefault=True\n[Behavior/DisabledAddons]\n0=pinyinhelper\n',
  'conf/pinyin.conf': 'FirstRun=False\nCloudPinyinEnabled=False\n',
}

/** A real Chinese input method, pinyin, on a virtual desktop; its settings and what it learns stay in `folder`. */
export async function startInputMethod(display: string, folder: string): Promise<InputMethod> {
  const settings = join(folder, 'fcitx5')
  mkdirSync(join(settings, 'conf'), { recursive: true })
  for (const [name, text] of Object.entries(FILES)) writeFileSync(join(settings, name), text)

  const own = { ...process.env, DISPLAY: display, XDG_CONFIG_HOME: folder, XDG_DATA_HOME: folder }
  // whoever asks for the input method before it is up has the bus start one, which needs the same settings
  const bus = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], {
    env: own,
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  const [address] = (await once(bus.stdout, 'data')) as [Buffer]
  const variables = {
    DBUS_SESSION_BUS_ADDRESS: address.toString().trim(),
    GTK_IM_MODULE: 'fcitx',
    XMODIFIERS: '@im=fcitx',
  }
  const env = { ...own, ...variables }
  const method = spawn('fcitx5', [], { env, stdio: 'ignore' })
  const close = () => [method, bus].forEach((one) => one.kill())
  const ask = (...args: string[]) =>
    new Promise<string>((done) => {
      execFile('fcitx5-remote', args, { env, timeout: ATTEMPT_MS }, (_error, answer) => done(answer.trim()))
    })
  const isReady = async () => ((await ask('-q')) ? true : undefined)
  const isActive = async () => (await ask()) === '2'
  try {
    await until(START_MS, 'the input method does not start', isReady)
  } catch (error) {
    close()
    throw error
  }
  return { variables, isActive, close }
}
