/**
 * Measures how a folder of 500 notes is exported through its window, and what memory that takes.
 *
 *   npx node dev/bench/folder_export.ts
 */
import { chmod, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { buildStale } from '../../scripts/build_stale.ts'
import { delay } from '../../src/base/async.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { startCloud } from '../cloud/cloud.ts'
import { startVirtualDesktop } from '../drive/virtual_desktop.ts'
import { GoalTable } from './goal_table.ts'
import { pageMemoryMb } from './page_memory.ts'

const NOTES = 500
/**
 * The end is noticed only at a look, so the total can be some seconds too long. Each look adds
 * about one second in which frames are watched.
 */
const LOOK_MS = 5000
/** For the export window's page: the longest time between two frames within a second. */
const LONGEST_WAIT = `new Promise((resolve) => {
  let [first, last, longest] = [0, 0, 0]
  const frame = (now) => {
    if (last) longest = Math.max(longest, now - last)
    first ||= now
    last = now
    if (now - first < 1000) requestAnimationFrame(frame)
    else resolve(longest)
  }
  requestAnimationFrame(frame)
})`

await buildStale()
const desktop = await startVirtualDesktop()
const cloud = await startCloud()
const program = new ProgramProcess(cloud.url)
const folder = await mkdtemp(join(tmpdir(), 'folder-export-'))
const table = new GoalTable()
try {
  // whoever asks for a folder gets this one
  await writeFile(join(folder, 'zenity'), `#!/bin/sh\necho ${folder}\n`)
  // Without the right to execute, the search through PATH would pass the script over.
  await chmod(join(folder, 'zenity'), 0o755)
  // The folder stands first, so its script is found before an installed program of the same name.
  program.setVariable('PATH', folder + delimiter + process.env.PATH)
  program.setVariable('DISPLAY', desktop.display)
  program.setVariable('STRIVO_HEADLESS', undefined)
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  program.start()
  await signIn(program, cloud, userId)
  // The function travels as its source text, so it may use nothing from this module, only its
  // argument and what the page has.
  await program.evaluate('main', `(${String(makeNotes)})(${NOTES}).then(() => 1)`)
  await table.calibrate()

  const start = performance.now()
  const request = { name: 'export', type: 'word', id: '0', folderName: '默认', exportType: 1, params: {} }
  await program.evaluate('main', `shell.send('new_window', ${JSON.stringify(request)}); 1`)
  const memory: number[] = []
  let text = ''
  let longestFrame = 0
  while (!text.includes('成功')) {
    await delay(LOOK_MS)
    memory.push(pageMemoryMb(program))
    // Only one second of each round is watched, so this is the worst of samples and not of the
    // whole export.
    longestFrame = Math.max(longestFrame, Number(await program.evaluate('export', LONGEST_WAIT)))
    text = String(await program.evaluate('export', 'document.body.innerText'))
  }
  // The goal grows with the notes, one second for each: 500,000 ms here.
  table.add(`${NOTES} notes of a folder to Word`, performance.now() - start, NOTES * 1000)
  table.add('longest frame of the window meanwhile', longestFrame, 100)
  // Of 20 samples, the lowest of 17 to 19 is held against the lowest of 10 to 12. Taking the
  // lowest leaves out passing peaks, and skipping the first half leaves out the warming up.
  const half = memory.length >> 1
  const growth = Math.min(...memory.slice(-3)) - Math.min(...memory.slice(half, half + 3))
  table.add('MB of growth in the second half', growth, 30, '')
  const files = (await readdir(join(folder, '默认'))).filter((name) => name.endsWith('.docx')).length
  // Also catches notes of the same name that overwrite each other: they would leave fewer files
  // than notes.
  if (files !== NOTES) throw new Error(`there are ${files} files: ${text}`)
} finally {
  await program.remove()
  await cloud.close()
  desktop.close()
  // Takes the exported files and the `zenity` script away together, as they share this folder.
  await rm(folder, { recursive: true, force: true })
}
table.print()

/** Runs in the main window's page. Every fifth note has a name that others have, too. */
async function makeNotes(count: number): Promise<void> {
  const { api } = globalThis as unknown as { api: { createNote(fields: object): Promise<unknown> } }
  for (let at = 0; at < count; at++) {
    const html = `<h1>第${at}篇</h1>${'<p>桥不怕老，怕没人走。</p>'.repeat(50)}`
    // 0, 5, 10 and so on give a remainder of 0, so 100 of 500 notes share one name, and their
    // files need different ones.
    await api.createNote({ html, contentText: html, noteName: at % 5 ? `笔记${at}` : '周报', dirId: '0' })
  }
}
