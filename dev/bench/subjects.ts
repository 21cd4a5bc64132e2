import { fork } from 'node:child_process'
import { once } from 'node:events'
import { globSync, readFileSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { GoalTable, Row } from './goal_table.ts'

/** The program is watched at rest only after two and a half minutes. */
const LIMIT_MS = 300_000

/** How many of its benchmark's figures stand for a subject (they are the first ones), and what makes it short. */
const SUBJECTS = [
  ['saves', 4, 'note_store'],
  ['first upload', 1, 'first_upload'],
  ['calendar', 2, 'calendar'],
  ['week report', 1, 'week_report'],
  ['to-dos', 3, 'todo_lists'],
  ['shelf', 2, 'shelf', '500'],
  ['book', 3, 'reader'],
  ['PDF', 2, 'pdf_reader'],
  ['cloud drive', 2, 'cloud_drive'],
  ['file station', 1, 'file_station'],
  ['text note', 2, 'editor'],
  ['mind map', 3, 'mind_map'],
  ['handwritten note', 2, 'handwriting'],
  ['mixture note', 2, 'mixture_note', '20'],
  ['recording', 3, 'recording'],
  ['text from handwriting', 3, 'into_text'],
  ['versions', 2, 'version_preview'],
  ['export', 1, 'note_prints', '10'],
  ['assistant', 3, 'assistant_page'],
  ['assistant, composer', 3, 'composer'],
  ['assistant, settings', 2, 'assistant_settings'],
  ['assistant, a turn', 3, 'assistant_turn'],
  ['assistant, notebook', 1, 'assistant_unattended'],
  ['assistant, WeChat', 1, 'assistant_wechat'],
  ['outside tools', 2, 'open_model', '2000'],
  ['command line', 3, 'cli_tool', '1000'],
  ['personal centre', 1, 'personal_center'],
  ['at rest', 4, 'idle'],
] as const

/** Runs the subjects' own benchmarks one after the other. One that fails or hangs does not keep the others from theirs. */
export async function measureSubjects(table: GoalTable): Promise<void> {
  for (const [subject, count, name, ...args] of SUBJECTS) {
    console.error(`\n${subject}`)
    const { rows, isLate } = await runBenchmark(name, args, count)
    table.addRows(subject, rows)
    if (rows.length < count) table.addFailure(subject, isLate ? `no end within ${LIMIT_MS / 1000} s` : 'failed')
  }
}

/** Ends it as soon as it has told so many figures. */
async function runBenchmark(name: string, args: readonly string[], count: number) {
  const folder = await mkdtemp(join(tmpdir(), 'bench-'))
  const benchmark = fork(join(import.meta.dirname, `${name}.ts`), args, {
    env: { ...process.env, TMPDIR: folder },
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    serialization: 'advanced', // keeps NaN
    timeout: LIMIT_MS,
    killSignal: 'SIGKILL',
  })
  const rows: Row[] = []
  benchmark.on('message', (row) => {
    if (rows.length < count) rows.push(row as Row)
    if (rows.length === count) benchmark.kill('SIGKILL')
  })
  const [, signal] = (await once(benchmark, 'close')) as [number | null, string | null]
  endProcessesOf(folder)
  await rm(folder, { recursive: true, force: true, maxRetries: 20, retryDelay: 200 })
  return { rows, isLate: signal !== null }
}

/** Whatever a killed benchmark has left behind has its folder for temporary files in the environment. */
function endProcessesOf(folder: string): void {
  for (const file of globSync('/proc/[0-9]*/environ'))
    try {
      if (readFileSync(file, 'utf8').includes(folder)) process.kill(Number(file.split('/')[2]), 'SIGKILL')
    } catch {
      // it has ended by itself, or is another user's
    }
}
