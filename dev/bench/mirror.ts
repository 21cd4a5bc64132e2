/**
 * How long a picture takes from the notebook to the screen, and what the program keeps meanwhile:
 *
 *   npx node dev/bench/mirror.ts 60      seconds
 */
import { execFile, execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { buildStale } from '../../scripts/build_stale.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { until } from '../drive/driver.ts'
import { canMakeNetwork, makeNetwork } from '../notebook/network.ts'
import { START_MS } from '../time_limits.ts'
import { BITS, ROUND, SQUARE_PX } from './cast_numbers.ts'
import { GoalTable } from './goal_table.ts'
import { pageMemoryMb } from './page_memory.ts'
import { median } from './reference.ts'

/** Notes when the page's canvas shows another number. */
const WATCH = `(() => {
  globalThis.shown = []
  let last
  const look = () => {
    const canvas = document.querySelector('canvas')
    if (canvas?.width > 1000) {
      const { data } = canvas.getContext('2d').getImageData(0, ${SQUARE_PX / 2}, ${BITS.length * SQUARE_PX}, 1)
      const number = ${JSON.stringify(BITS)}.reduce((sum, bit) => sum + (data[(bit + 0.5) * ${SQUARE_PX} * 4] < 128 ? 1 << bit : 0), 0)
      if (number !== last) shown.push([Date.now(), last = number])
    }
    requestAnimationFrame(look)
  }
  look()
})()`

export async function measureMirror(table: GoalTable, seconds: number): Promise<void> {
  if (!canMakeNetwork()) return
  const network = await makeNetwork()
  const program = new ProgramProcess('http://127.0.0.1:9', { machine: network.computer })
  program.setVariable('STRIVO_MIRROR_HOST', '')
  try {
    program.start()
    const opens = (name: string) =>
      until(START_MS, `no window ${name}`, async () => (await program.windows()).includes(name) || undefined)
    await opens('login')
    await program.evaluate('login', `shell.send('mirror')`)
    await opens('mirror')
    await program.evaluate('mirror', WATCH)
    const [enter, ...where] = network.notebook
    const load = [...where, process.execPath, join(import.meta.dirname, 'cast_load.ts'), String(seconds)]
    const casting = promisify(execFile)(enter, load, { maxBuffer: 10_000_000 })
    const memory: number[] = []
    const sampling = setInterval(() => memory.push(pageMemoryMb(program) + engineMemoryMb(program)), 1000)
    const { sent, bytes } = JSON.parse((await casting).stdout) as { sent: number[]; bytes: number }
    clearInterval(sampling)
    const shown = (await program.evaluate('mirror', 'shown')) as [time: number, number: number][]
    const delays = shown.map(([time, number]) => {
      const left = sent.findLast((at, place) => place % ROUND === number && at <= time)
      return time - (left ?? time)
    })
    console.error(`${sent.length} pictures of ${Math.round(bytes / 1000)} kB, ${shown.length} of them shown`)
    table.add('a picture of the notebook on the screen', median(delays), 100)
    table.add(
      'the slowest but one in twenty',
      delays.toSorted((a, b) => a - b)[Math.floor(delays.length * 0.95)] ?? 0,
      100,
    )
    const third = Math.floor(memory.length / 3)
    table.add(
      'memory, end of the cast to its beginning',
      median(memory.slice(-third)) / median(memory.slice(third, 2 * third)),
      1.2,
      '',
    )
  } finally {
    await program.remove()
    network.close()
  }
}

function engineMemoryMb(program: ProgramProcess): number {
  const isOurs = (pid: string) => readFileSync(`/proc/${pid}/environ`, 'utf8').includes(program.folders.appData)
  const pids = execFileSync('pgrep', ['-f', 'src/mirror/index'], { encoding: 'utf8' }).trim().split('\n')
  const size = execFileSync('ps', ['-o', 'rss=', '-p', pids.filter(isOurs).join()], { encoding: 'utf8' })
  return Number(size) / 1024
}

if (import.meta.main) {
  await buildStale()
  const table = new GoalTable()
  await table.calibrate()
  await measureMirror(table, Number(process.argv[2] ?? 60))
  table.print()
}
