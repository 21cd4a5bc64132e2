/**
 * Measures what the program costs while nobody uses it, with 10,000 notes or as many as you name, on Linux.
 *
 *   npx node dev/bench/idle.ts [NOTES]
 */
import { execFileSync } from 'node:child_process'
import { closeSync, openSync, readFileSync, readSync, readdirSync } from 'node:fs'
import { setTimeout as delay } from 'node:timers/promises'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { connect } from '../drive/driver.ts'
import { GoalTable } from './goal_table.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'

/** The first sync's changes are written a minute after it, and a minute later the core lets go of what that needs. */
const SETTLE_MS = 150_000
const MEASURED_MS = 20_000
/** Of the kernel's clock, in which it counts processor time. */
const TICK_MS = 10
const PAGE_BYTES = 4096
/** The bits of the kernel's page table for "in memory" and "of a file". */
const UNCHANGED_FILE_PAGE = (1n << 63n) | (1n << 61n)

const notes = Number(process.argv[2] ?? 10_000)
const { cloud, program, userId } = await openBench()
const table = new GoalTable()
await makeDataFolder({ appData: program.folders.appData, userId, notes, folders: 1 })
program.setVariable('STRIVO_SELFTEST', '1')
program.start()
try {
  await signIn(program, cloud, userId)
  program.stop()
  await program.exited()
  program.startBuilt()
  const driver = await connect(program.folders.appData)
  await (await driver.window('main')).wait('.g-list-item')
  driver.close()
  await delay(SETTLE_MS)
  const before = costs()
  await delay(MEASURED_MS)
  const after = costs()
  const used = (kind: 'own' | 'browser', what: 'processorMs' | 'wakeUps') => after[kind][what] - before[kind][what]
  const percent = (kind: 'own' | 'browser') => (100 * used(kind, 'processorMs')) / MEASURED_MS
  const wakeUps = (used('own', 'wakeUps') + used('browser', 'wakeUps')) / (MEASURED_MS / 1000)
  table.add('% of a processor while nobody uses it', percent('own') + percent('browser'), 0.5, '')
  table.add('% without the browser', percent('own'), 0.1, '')
  table.add('wake-ups a second', wakeUps, 6, '')
  const all = processesOfProgram()
  table.add('MB of memory', memoryMb(all), 550, '')
  table.add('MB without the browser', memoryMb(all.filter(({ command }) => !isBrowser(command))), 250, '')
} finally {
  await program.remove()
  await cloud.close()
}
table.print()

interface Cost {
  readonly processorMs: number
  readonly wakeUps: number
}

function costs(): Record<'own' | 'browser', Cost> {
  const all = processesOfProgram().map(({ pid, command }) => ({ ofBrowser: isBrowser(command), ...costOf(pid) }))
  const sum = (ofBrowser: boolean, what: keyof Cost) =>
    all.filter((one) => one.ofBrowser === ofBrowser).reduce((total, one) => total + one[what], 0)
  const of = (ofBrowser: boolean) => ({
    processorMs: sum(ofBrowser, 'processorMs'),
    wakeUps: sum(ofBrowser, 'wakeUps'),
  })
  return { own: of(false), browser: of(true) }
}

function isBrowser(command: string): boolean {
  return /chrom|msedge/i.test(command)
}

/** The main process, which does not name its folder, and all that it has started. */
function processesOfProgram(): { pid: number; command: string }[] {
  const lines = execFileSync('ps', ['-eo', 'pid=,ppid=,args=', '-ww'], { encoding: 'utf8' }).split('\n')
  const all = lines.flatMap((line) => {
    const [, pid, parent, command = ''] = /^\s*(\d+)\s+(\d+) (.*)/.exec(line) ?? []
    return pid ? [{ pid: Number(pid), parent: Number(parent), command }] : []
  })
  const withFolder = new Set(program.processes().map(({ pid }) => pid))
  const core = all.find(({ pid, command }) => withFolder.has(pid) && command.includes('dist/core/index.js'))
  const found = all.filter(({ pid }) => pid === core?.parent)
  for (const { pid } of found) found.push(...all.filter(({ parent }) => parent === pid))
  return found
}

function costOf(pid: number): Cost {
  const fields = textOf(`/proc/${pid}/stat`).split(') ')[1]?.split(' ') ?? []
  const threads = readdirSync(`/proc/${pid}/task`).map((id) => textOf(`/proc/${pid}/task/${id}/status`))
  return {
    processorMs: (Number(fields[11]) + Number(fields[12])) * TICK_MS,
    wakeUps: threads.reduce((sum, thread) => sum + numberIn(thread, /^voluntary_ctxt_switches:\s+(\d+)/m), 0),
  }
}

/**
 * What the processes take together. What they share counts once, and it does not matter who else runs the same browser:
 * the system's own figure for a process gives the others their part of its program file.
 */
function memoryMb(processes: readonly { readonly pid: number }[]): number {
  const filePages = new Set<string>()
  let kb = 0
  for (const { pid } of processes) {
    const sizes = textOf(`/proc/${pid}/smaps_rollup`)
    kb += numberIn(sizes, /^Pss_Anon:\s+(\d+)/m) + numberIn(sizes, /^Pss_Shmem:\s+(\d+)/m)
    for (const page of filePagesOf(pid)) filePages.add(page)
  }
  return (kb + (filePages.size * PAGE_BYTES) / 1024) / 1024
}

/** The pages of files that the process has in memory and has not changed, each by its file and place. */
function* filePagesOf(pid: number): Generator<string> {
  const table = openSync(`/proc/${pid}/pagemap`, 'r')
  for (const line of textOf(`/proc/${pid}/maps`).split('\n')) {
    const [, from = '', to = '', offset = '', file, path = ''] =
      /^(\w+)-(\w+) \S+ (\w+) (\S+ \d+) *(.*)/.exec(line) ?? []
    if (!path.startsWith('/') || /^\/(memfd:|dev\/)/.test(path)) continue
    const [first, last, start] = [from, to, offset].map((hex) => Number.parseInt(hex, 16) / PAGE_BYTES)
    if (first === undefined || last === undefined || start === undefined) continue
    const entries = new BigUint64Array(last - first)
    readSync(table, entries, 0, entries.byteLength, first * BigUint64Array.BYTES_PER_ELEMENT)
    for (const [place, entry] of entries.entries())
      if ((entry & UNCHANGED_FILE_PAGE) === UNCHANGED_FILE_PAGE) yield `${file} ${start + place}`
  }
  closeSync(table)
}

function textOf(path: string): string {
  return readFileSync(path, 'utf8')
}

function numberIn(text: string, form: RegExp): number {
  return Number(form.exec(text)?.[1] ?? 0)
}
