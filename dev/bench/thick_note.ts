/*
 * Builds one large mixture note inside a running program, for measurements that need many full
 * pages. The note is created through the program's `api`, its files are written straight into the
 * folder the program names for it, and only then is the content that refers to them saved. One
 * drawing serves as every tile of every page.
 */
import { link, mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import sharp from 'sharp'
import type { MixtureNoteContent } from '../../src/base/model/mixture_note_model.ts'
import type { ProgramProcess } from '../../src/main/testing/program_process.ts'

const LINE = '村里老木匠说，桥不怕老，**怕没人走**。石墩迎水的一面是尖的，三节苗和五节苗两套拱在这里咬住。\n'
const TILES = [0, 1, 2, 3]

/** A mixture note named 厚本, each page with 4 tiles of handwriting and as many bytes of text; gives its id. */
export async function makeThickNote(
  program: ProgramProcess,
  userId: string,
  count: number,
  textBytes: number,
): Promise<string> {
  const { noteId, content } = (await program.evaluate(
    'main',
    `api.createMixtureNote({ noteName: '厚本' }).then(({ data }) => data)`,
  )) as { noteId: string; content: MixtureNoteContent }
  const folder = String(
    await program.evaluate('main', `shell.cacheJoin([shell.imagePath, '${userId}', '${noteId}', 'res'])`),
  )
  await mkdir(folder, { recursive: true })
  // Each of the 16 rows starts at x = 400 and moves on by 80 in each of 22 repeats, ending at
  // 2160, inside the 2560 wide tile.
  const strokes = Array.from({ length: 16 }, (_none, row) => `M400 ${row * 150 + 100}${'q20-70 40 0t40 0'.repeat(22)}`)
  const drawing = `<svg width="2560" height="2560"><path d="${strokes.join('')}" fill="none" stroke="black" stroke-width="5"/></svg>`
  await sharp(Buffer.from(drawing)).toFile(join(folder, 'tile.png'))
  // Rounded up to whole lines, so a page has at least the bytes asked for: a line is 137 bytes,
  // and 1,000 become 8 lines or 1,096 bytes.
  const text = LINE.repeat(Math.ceil(textBytes / Buffer.byteLength(LINE)))
  // Pages are written at the same time, but Promise.all below keeps them in order. The tiles are
  // hard links to one file, so they take its space once, and a change written into one would show
  // in all.
  const pages = Array.from({ length: count }, async (_none, index) => {
    await writeFile(join(folder, `${index}.bin`), `# page ${index}\n${text}`)
    await Promise.all(TILES.map((tile) => link(join(folder, 'tile.png'), join(folder, `${index}_${tile}.png`))))
    const hwSrc = Object.fromEntries(TILES.map((tile) => [`${tile}_hw.png`, `${index}_${tile}.png`]))
    return { ...content.pages[0], index, id: index, bgMode: 1, hwCount: 4, hwSrc, src: { 'page.bin': `${index}.bin` } }
  })
  const json = JSON.stringify({ ...content, pages: await Promise.all(pages) })
  // Stringified a second time to become a string literal in the script, as the call is given JSON
  // text and not an object.
  await program.evaluate('main', `api.saveMixtureNote('${noteId}', ${JSON.stringify(json)}).then(({ code }) => code)`)
  return noteId
}
