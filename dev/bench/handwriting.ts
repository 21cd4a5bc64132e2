/**
 * Measures a handwritten note of 200 pages in the main window, at 20 ms a cloud answer.
 *
 *   npx node dev/bench/handwriting.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { NOTE_TYPE } from '../../src/base/constants.ts'
import { NoteFiles, textBlock, titleBlock, writingBlock } from '../cloud/seed/note_contents.ts'
import { storeFiles } from '../cloud/seed/sample_account.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'
import { pageMemoryMb } from './page_memory.ts'

/**
 * The first opening and the first jump to page 200 have to fetch their files. The walk from page
 * 199 down to 1 then visits all the others and notes the most pictures present at once. So the
 * later openings, of which the middle of five counts, and the second jump show the cost without
 * the first fetch. `isDrawn` asks for a `naturalWidth`, which is 0 until an image has loaded. The
 * short note between the openings makes each one a real change of note.
 */
const MEASURE = `(async () => {
  const frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const until = async (isDone) => { while (!isDone()) await frame() }
  const timed = async (act) => { const start = performance.now(); await act(); await frame(); return performance.now() - start }
  const rowOf = (name) => [...document.querySelectorAll('.g-list-item')].find((row) => row.textContent.includes(name))
  const pages = () => document.querySelectorAll('.ai-page__item')
  const isDrawn = (page) => page?.querySelector('img') && !page.querySelector('.page-picture__blank') &&
    [...page.querySelectorAll('img')].every((image) => image.naturalWidth)
  const open = (name, count) => { rowOf(name).click(); return until(() => pages().length === count && isDrawn(pages()[0])) }
  const goTo = (number) => {
    const box = document.querySelector('.page-number')
    box.value = number
    for (const event of ['input', 'blur']) box.dispatchEvent(new Event(event))
    return until(() => isDrawn(pages()[number - 1]))
  }
  await until(() => rowOf('长卷') && rowOf('短笺'))
  await open('短笺', 1)
  const first = await timed(() => open('长卷', 200))
  const last = await timed(() => goTo(200))
  let pictures = 0
  for (let number = 199; number > 0; number--) {
    await goTo(number)
    pictures = Math.max(pictures, document.querySelectorAll('.left-detail img').length)
  }
  const opening = []
  for (let run = 0; run < 5; run++) { await open('短笺', 1); opening.push(await timed(() => open('长卷', 200))) }
  return { first, last, pictures, again: opening.sort((a, b) => a - b)[2], lastAgain: await timed(() => goTo(200)) }
})()`

/** A quarter of the note, half a window at a time. */
const SCROLL = (quarter: number) => `(async () => {
  const list = document.querySelector('.complex-pages')
  for (let top = list.scrollHeight * ${quarter / 4}; top < list.scrollHeight * ${(quarter + 1) / 4}; top += list.clientHeight / 2) {
    list.scrollTop = top
    await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  }
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  // Both notes are made before the program starts and before the delay is set, so the first sync
  // brings them and the seeding isn't slowed.
  await makeNote(userId, '短笺', 1)
  await makeNote(userId, '长卷', 200)
  cloud.control.fault({ path: '', delay: 20, count: Infinity })
  program.start()
  await signIn(program, cloud, userId)
  await table.calibrate()
  type Figures = Record<'first' | 'last' | 'pictures' | 'again' | 'lastAgain', number>
  const { first, last, pictures, again, lastAgain } = (await program.evaluate('main', MEASURE)) as Figures
  // Read before the scrolling below, so it covers the requests up to the end of the script above
  // and nothing later.
  const asked = cloud.control.requests({ path: 'getDownloadUrl' }).map(({ fields }) => fields['objectName'])
  const memory: number[] = []
  // Eight quarters are two passes: `quarter % 4` goes from 0 to 3 and again from 0 to 3. Quarter
  // 1, for example, scrolls from 25% to 50% of the height.
  for (let quarter = 0; quarter < 8; quarter++) {
    await program.evaluate('main', SCROLL(quarter % 4))
    memory.push(pageMemoryMb(program))
  }
  console.error(`MB after every 50 pages: ${memory.map(Math.round).join(' ')}`)
  // `again` and `lastAgain` come from later visits and so have a stricter goal than `first` and
  // `last`, which include the cloud's answers.
  table.add('first of 200 pages', again, 400)
  table.add('to page 200', lastAgain, 400)
  table.add('first of 200 pages, from the cloud', first, 1000)
  table.add('to page 200, from the cloud', last, 1000)
  table.add('most pictures in the window', pictures, 30, '')
  // Requests less distinct names: 410 requests for 400 files make 10, which just meets the goal.
  table.add(`of ${new Set(asked).size} files asked for again`, asked.length - new Set(asked).size, 10, '')
  // The lowest of the last three samples less the lowest of the first three. Single peaks drop
  // out, and what stays is memory that the second pass didn't give back.
  table.add(
    'MB of growth while scrolling twice',
    Math.min(...memory.slice(-3)) - Math.min(...memory.slice(0, 3)),
    30,
    '',
  )
} finally {
  await program.remove()
  await cloud.close()
}
table.print()

/** Every page has files of its own. */
async function makeNote(userId: string, noteName: string, length: number): Promise<void> {
  const pages = []
  for (let id = 0; id < length; id++) {
    // The length is part of the key, so page 0 of the short note, `1x0`, doesn't share files with
    // `200x0`.
    const files = new NoteFiles(`${length}x${id}`)
    // Every tenth page gets a title, beginning with the first: ids 0 and 10 are announced as pages
    // 1 and 11.
    const title = id % 10 ? [] : [titleBlock('kaogong_title.png', `第${id + 1}页起`)]
    const blocks = [...title, writingBlock('kaogong_1.png'), textBlock('三材既具，巧者和之。')]
    const src = { 'thumbnail.jpeg': files.image('kaogong_thumb.jpg') }
    // Block numbers are unique within the note: page 3 has 31 and 32, page 10 with its title has
    // 101 to 103. This holds as long as a page has no more than ten blocks.
    pages.push({ id, src, blocks: blocks.map((block, place) => block(files, id * 10 + place + 1)) })
    // Comes after the blocks are built, because each of them is handed `files` as well. Storing
    // earlier could miss what they add.
    await storeFiles(cloud, userId, files)
  }
  const content = JSON.stringify({ version: 2, pages })
  cloud.control.createNote({ userId, note: { type: NOTE_TYPE.COMPLEX, noteName }, content: { content } })
}
