import { readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import type { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { connect } from '../drive/driver.ts'
import type { GoalTable } from './goal_table.ts'
import { median } from './reference.ts'

const TEXTS = 6
/** 33.3 ms: one frame takes the click, the next one shows the rows. */
const TWO_FRAMES_MS = 34

/** Everything is timed in the page, from the click to the frame that shows what it leads to. */
const PAGE_HELPERS = `
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const timed = async (act, isDone) => {
    const start = performance.now()
    act()
    while (!isDone()) await frame()
    await frame()
    return performance.now() - start
  }
  const title = () => all('.m-note-list-header h1')[0]?.textContent
  const rows = () => all('.g-list-item').map((row) => row.dataset.noteId).join()`

/** Folders with notes, and the list of all of them, in turn. */
const FOLDERS = `(async () => {${PAGE_HELPERS}
  const times = []
  const everything = all('.note-pane > .sidebar-row')[0]
  const folders = all('.folder-tree .sidebar-row').filter((row) => Number(row.querySelector('.count')?.textContent) > 1)
  const change = (row, name) => {
    const before = rows()
    return timed(() => row.click(), () => title() === name && rows() && rows() !== before)
  }
  for (const row of folders.slice(0, 9))
    times.push(await change(row, row.querySelector('.cut').textContent), await change(everything, '全部'))
  return times
})()`

const TEXT_NOTES = `(async () => {${PAGE_HELPERS}
  const html = '<p>村里老木匠说的，先放两个星期，再念一遍看看。</p>'.repeat(75)
  const names = Array.from({ length: ${TEXTS} }, (_none, place) => '量一量 ' + place)
  for (const noteName of names) await api.createNote({ noteName, html, contentText: '字' })
  const rowOf = (name) => all('.g-list-item').find((row) => row.querySelector('.name').textContent === name)
  const text = () => all('#editor_ifr')[0]?.contentDocument
  const isOpen = (name) => text()?.body?.isContentEditable && text().querySelector('textarea')?.value === name
  while (!names.every(rowOf)) await frame()
  const times = []
  for (const name of [...names, ...names, ...names]) times.push(await timed(() => rowOf(name).click(), () => isOpen(name)))
  return times.slice(1) // the first one starts the editor
})()`

/** Measures the whole program. `login` is the cloud's answer to a login, `session` what the main process keeps of it. */
export async function measureWindow(
  table: GoalTable,
  program: ProgramProcess,
  { login, session }: { login: unknown; session: unknown },
  starts: number,
): Promise<void> {
  program.setVariable('STRIVO_SELFTEST', '1')
  program.start()
  await windowOf(program, 'login')
  const signIn = `loginBridge.saveUserInfo(${JSON.stringify(login)}); shell.send('login_success', ${JSON.stringify(session)})`
  await program.evaluate('login', signIn)
  await windowOf(program, 'main')
  await measureStarts(table, program, starts)
  program.stop()
  await program.exited()
  program.start()
  await windowOf(program, 'main')
  // the sync with which it starts
  await delay(3000)
  await table.calibrate()
  const folders = (await program.evaluate('main', FOLDERS)) as number[]
  table.add('change of folder, first rows', median(folders), TWO_FRAMES_MS)
  table.add('open a text note', median((await program.evaluate('main', TEXT_NOTES)) as number[]), 75)
  program.stop()
  await program.exited()
}

/** Of the running program, with its saved session. */
export async function measureStarts(table: GoalTable, program: ProgramProcess, starts: number): Promise<void> {
  const times: number[] = []
  for (let run = 0; run < starts; run++) {
    program.stop()
    await program.exited()
    const start = performance.now()
    program.startBuilt()
    const driver = await connect(program.folders.appData)
    await (await driver.window('main')).wait('.g-list-item')
    times.push(performance.now() - start)
    driver.close()
  }
  table.add('start to a usable list', median(times), 1500)
  table.add('scripts that the list waits for', firstScriptBytes() / 1000, 1150, 'KB')
}

/** The same on every machine, however busy: it shows an import that brings in too much. */
function firstScriptBytes(): number {
  const pages = join(import.meta.dirname, '../../dist/renderer')
  const scripts = readFileSync(join(pages, 'main.html'), 'utf8').matchAll(/<script[^>]* src="([^"]+)"/g)
  return scripts.reduce((sum, [, path = '']) => sum + statSync(join(pages, path)).size, 0)
}

async function windowOf(program: ProgramProcess, name: string): Promise<void> {
  while (!(await program.windows()).includes(name)) await delay(5)
}
