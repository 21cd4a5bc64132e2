/**
 * Measures writing in text notes on an account of 10,000 notes: how soon a note can be written in after the click, how
 * long typing stands still while saves go on, and what a save does to the list.
 *
 *   npx node dev/bench/text_note.ts
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { makeDataFolder } from './make_data_folder.ts'
import { openBench } from './open_bench.ts'

/**
 * Two uses below limit this number: `index * 5` is a colour value and must not pass 255, and
 * `index * 140` must be one of the 7,300 paragraphs. With 50 pictures the last are 245 and 6,860.
 */
const PICTURES = 50
/**
 * 42 characters, which are 126 bytes in UTF-8. With its tags and number a paragraph comes to some
 * 137 bytes, so 75 of them make about 10 KB and 7,300 about 1 MB.
 */
const LINE = '村里老木匠说的。小满想拿来做书名，我担心它太像一句广告。先放两个星期，再念一遍看看。'

/**
 * `open` counts a note as ready when the body can be edited and the title field holds the note's
 * name; the name is what tells it from the note shown before. Then it writes one letter and waits
 * a frame, so each opening also changes the note. `text` looks up the frame's document anew at
 * every call instead of keeping one.
 */
const PAGE_HELPERS = `
  const frame = () => new Promise(requestAnimationFrame)
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  const text = () => document.querySelector('#editor_ifr')?.contentDocument
  const rowOf = (name) => [...document.querySelectorAll('.g-list-item')].find((row) => row.textContent.includes(name))
  const open = async (name) => {
    const start = performance.now()
    rowOf(name).click()
    await until(() => text()?.body.isContentEditable && text().querySelector('textarea')?.value === name)
    text().body.focus()
    text().execCommand('insertText', false, '写')
    await frame()
    return performance.now() - start
  }`

/**
 * The short note is opened before every measured opening, so that each of the seven comes from a
 * different note. Its own opening times are thrown away.
 */
const OPENING = (name: string) => `(async () => {${PAGE_HELPERS}
  await until(() => rowOf('${name}') && rowOf('短'))
  await open('短')
  const times = []
  for (let run = 0; run < 7; run++) { times.push(await open('${name}')); await open('短') }
  return times
})()`

/** Types characters from all over the font for ten seconds; each letter must be on screen soon, whatever the saves do. */
const TYPING = `(async () => {${PAGE_HELPERS}
  await open('长')
  const requests = performance.getEntriesByType('resource').length
  const rows = new Set()
  const watcher = new MutationObserver((changes) => {
    for (const { target } of changes) {
      const row = (target.nodeType === 1 ? target : target.parentElement)?.closest('.g-list-item')
      if (row) rows.add(row)
    }
  })
  watcher.observe(document.querySelector('.note-list'), { subtree: true, childList: true, characterData: true })
  const waits = []
  const end = performance.now() + 10000
  while (performance.now() < end) {
    const start = performance.now()
    text().execCommand('insertText', false, String.fromCodePoint(0x4e00 + waits.length * 197))
    await frame()
    waits.push(performance.now() - start)
    await new Promise((resolve) => setTimeout(resolve, 90))
  }
  await new Promise((resolve) => setTimeout(resolve, 2500))
  const asked = performance.getEntriesByType('resource').slice(requests).map(({ name }) => new URL(name).pathname)
  return { waits, rows: rows.size, asked: Object.entries(Object.groupBy(asked, (path) => path)).map(([path, all]) => path + ' ' + all.length) }
})()`

/**
 * Gives the time below which the given share lies, without interpolating. Of 7 times, 0.5 takes
 * index 3, the middle one; of 100 times, 0.95 takes index 94; 1 takes the largest. An empty list
 * gives 0.
 */
const at = (times: readonly number[], share: number) =>
  Math.round(times.toSorted((a, b) => a - b)[Math.floor((times.length - 1) * share)] ?? 0)

const { cloud, program, userId } = await openBench()
const pictures = await mkdtemp(join(tmpdir(), 'pictures-'))
try {
  await makeDataFolder({ appData: program.folders.appData, userId })
  program.start()
  await signIn(program, cloud, userId)
  // nothing but the measured work goes on
  await cloud.close()
  // Has to come after the sign-in, since the notes are made through the main window's own `api`.
  await makeNotes()
  const small = (await program.evaluate('main', OPENING('中'))) as number[]
  const large = (await program.evaluate('main', OPENING('长'))) as number[]
  console.log(`click to first letter: 10 KB ${at(small, 0.5)} ms, 1 MB with ${PICTURES} pictures ${at(large, 0.5)} ms`)
  // Rows are gathered in a set, so one that changes at every save still counts once. Only requests
  // that were not yet there when the typing began are listed, and the 2.5 seconds after the last
  // letter let the final save be seen. That pause is not in `waits`.
  const { waits, rows, asked } = (await program.evaluate('main', TYPING)) as {
    waits: number[]
    rows: number
    asked: string[]
  }
  console.log(`a letter in 1 MB: ${at(waits, 0.5)} ms, 95 of 100 ${at(waits, 0.95)} ms, slowest ${at(waits, 1)} ms`)
  console.log(`rows of the list that changed: ${rows}; requests: ${asked.join(', ')}`)
} finally {
  await program.remove()
  await rm(pictures, { recursive: true, force: true })
}

async function makeNotes(): Promise<void> {
  // The fields go through JSON.stringify, which makes them a valid literal inside the script
  // whatever quotes the text holds.
  const create = (noteName: string, html: string) =>
    program.evaluate(
      'main',
      `api.createNote(${JSON.stringify({ noteName, html, contentText: '字' })}).then((answer) => answer.data.noteId)`,
    ) as Promise<string>
  const paragraphs = (count: number) => Array.from({ length: count }, (_none, index) => `<p>${index} ${LINE}</p>`)
  await create('短', '<p>短</p>')
  await create('中', paragraphs(75).join(''))
  const noteId = await create('长', '<p>长</p>')
  const text = paragraphs(7300)
  // The note has to exist already, because each picture is added under its id and the name that
  // comes back goes into the text. The noise keeps the PNGs from shrinking to almost nothing, as a
  // plain colour would.
  for (let index = 0; index < PICTURES; index += 1) {
    const path = join(pictures, `${index}.png`)
    const background = { r: index * 5, g: 120, b: 90 }
    await sharp({
      create: { width: 1200, height: 900, channels: 3, background, noise: { type: 'gaussian', sigma: 20 } },
    })
      .png()
      .toFile(path)
    const name = (await program.evaluate(
      'main',
      `api.addImgFile('${noteId}', '${path}').then((answer) => answer.data.objectName)`,
    )) as string
    // Spreads the pictures evenly, one at the end of every 140th paragraph from the first on.
    text[index * 140] += `<p><img src="${name}" data-mce-jmq-id="${name}"></p>`
  }
  // Three JSON strings joined by commas form the argument list of the call.
  const fields = [noteId, '长', text.join('')].map((one) => JSON.stringify(one)).join(',')
  await program.evaluate('main', `api.saveRichNote(${fields})`)
  // Gives the program half a second after the big save before the first opening is timed.
  await program.evaluate('main', `new Promise((resolve) => setTimeout(resolve, 500))`)
}
