/**
 * Draws the handwriting and the pictures of the sample notes and gives the recordings their voices. Run it after a
 * change in handwriting.ts, drawings.ts or recordings.ts; the results in assets/ belong to the repository.
 *
 *     npx node dev/cloud/seed/make_assets.ts FOLDER_WITH_FONT
 *
 * Needs Chromium, espeak-ng and opusenc, and the font package @fontsource/long-cang in that folder's node_modules.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright'
import sharp from 'sharp'
import { DRAWINGS, PAGE_LAYERS } from './drawings.ts'
import { HANDWRITTEN_PAGES, type HandwrittenPage } from './handwriting.ts'
import { makeBooks } from './make_books.ts'
import { RECORDINGS, type Recording } from './recordings.ts'

const assets = join(import.meta.dirname, 'assets')
const fontFolder = join(process.argv[2] ?? '.', 'node_modules/@fontsource/long-cang')

const THUMBNAILS: Readonly<Record<string, readonly string[]>> = {
  'kaogong_thumb.jpg': ['kaogong_title.png', 'kaogong_1.png'],
  'bridge_thumb.jpg': ['bridge_title.png', 'bridge_1.png'],
  'books_thumb.jpg': ['books_title.png', 'books_1.png'],
}

/** A box for each character: left, top, right, bottom in the picture's pixels. */
type Boxes = [string, number, number, number, number][]

const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] })
const page = await browser.newPage()
/**
 * The page is filled with setContent and has no folder of its own, so the relative font urls in
 * the stylesheet could not be resolved there. Each one is replaced by a data url that carries the
 * font's bytes. Files other than .woff2 become empty data.
 */
const css = readFileSync(join(fontFolder, 'index.css'), 'utf8').replaceAll(
  /url\(\.\/(files\/[^)]+)\)/g,
  (_all, file) => {
    const bytes = String(file).endsWith('.woff2') ? readFileSync(join(fontFolder, String(file))) : Buffer.alloc(0)
    return `url(data:font/woff2;base64,${bytes.toString('base64')})`
  },
)
// The paragraph is empty; what counts is that the font faces now belong to this page. draw() runs
// in it, so the content must stay until the last handwritten page is done.
await page.setContent(`<style>${css}</style><p style="font-family:'Long Cang'"></p>`)

const words: Record<string, Boxes> = {}
for (const one of HANDWRITTEN_PAGES) {
  const { picture, boxes } = await draw(one)
  words[one.file] = boxes
  // toDataURL answers "data:image/png;base64,...", and the picture's bytes are the part after the
  // comma.
  const png = Buffer.from(picture.split(',')[1] ?? '', 'base64')
  await sharp(png).png({ palette: true, colours: 12, effort: 10 }).toFile(join(assets, one.file))
}
// thumbnail() reads its parts back from the assets folder, so the handwritten pages have to be
// written before this line.
for (const [file, parts] of Object.entries(THUMBNAILS)) await thumbnail(file, parts)
for (const [file, svg] of Object.entries(PAGE_LAYERS)) {
  // 'paper_thumb.jpg' gives 'paper_hw_0.png', the handwriting laid over the typed text. It is read
  // from assets too, and sharp refuses an overlay larger than the picture below it.
  const ink = join(assets, file.replace('thumb.jpg', 'hw_0.png'))
  const whole = await sharp(await screenshot(svg()))
    .composite([{ input: ink }])
    .toBuffer()
  // Shrinking needs a second sharp pipeline: within one pipeline sharp resizes before it
  // composites, whatever the order of the calls, and ink of full size would meet a base only 420
  // wide.
  await sharp(whole).resize({ width: 420 }).jpeg({ quality: 75 }).toFile(join(assets, file))
}
writeFileSync(join(assets, 'handwriting.json'), `${JSON.stringify(words)}\n`)

for (const [file, svg] of Object.entries(DRAWINGS)) {
  const picture = sharp(await screenshot(svg()))
  await (file.endsWith('.png') ? picture.png({ palette: true }) : picture.jpeg({ quality: 80, mozjpeg: true })).toFile(
    join(assets, file),
  )
}
// The page handed over lives in this browser, which is why closing comes after. The handwriting is
// finished by now, so the page's content is no longer needed.
await makeBooks(assets, page)
await browser.close()

const transcripts = Object.fromEntries(RECORDINGS.map((recording) => [recording.name, speak(recording)]))
writeFileSync(join(assets, 'transcripts.json'), `${JSON.stringify(transcripts)}\n`)

async function screenshot(svg: string): Promise<Buffer> {
  // A page of its own for each drawing leaves the fonts in the shared page alone. The window must
  // be larger than the largest drawing, and without a margin the svg starts in the corner.
  const canvas = await browser.newPage({ viewport: { width: 2600, height: 2600 } })
  await canvas.setContent(`<body style="margin:0">${svg}`)
  const png = await canvas.locator('svg').screenshot()
  await canvas.close()
  return png
}

/** Small pictures of whole pages: the layers one below the other on white. */
async function thumbnail(file: string, parts: readonly string[]): Promise<void> {
  // Flattening puts white behind transparent ink, since JPEG knows no transparency. With only the
  // width given, the height follows in proportion.
  const pictures = await Promise.all(
    parts.map((part) => sharp(join(assets, part)).flatten({ background: '#fff' }).resize({ width: 420 }).toBuffer()),
  )
  let top = 0
  const layers: { input: Buffer; left: number; top: number }[] = []
  for (const input of pictures) {
    layers.push({ input, left: 0, top })
    // The sum of the heights so far is where the next part begins: parts 200 and 300 high lie at 0
    // and 200. The paper is at least 560 high, so these two leave 60 rows of white below.
    top += (await sharp(input).metadata()).height
  }
  const paper = { width: 420, height: Math.max(top, 560), channels: 3, background: '#fff' } as const
  await sharp({ create: paper }).composite(layers).jpeg({ quality: 75 }).toFile(join(assets, file))
}

/** What the drawing needs of the browser; the root project knows no DOM. */
interface Canvas {
  getContext(kind: '2d'): {
    fillStyle: string
    font: string
    fillRect(x: number, y: number, width: number, height: number): void
    fillText(text: string, x: number, y: number): void
    measureText(text: string): { width: number }
    save(): void
    restore(): void
    translate(x: number, y: number): void
    rotate(angle: number): void
  }
  toDataURL(type: string): string
}
/**
 * Only the type checker sees this: draw() casts the page's globalThis to it. A further browser
 * call in draw() has to be declared here or in Canvas first.
 */
interface Browser {
  document: { fonts: { load(font: string, text: string): Promise<unknown> }; createElement(name: 'canvas'): Canvas }
}

/** Writes the lines in a hand that is never quite even. */
function draw(one: HandwrittenPage): Promise<{ picture: string; boxes: Boxes }> {
  // Playwright sends this function to the browser as source text. It cannot reach variables of
  // this module; what it needs comes in through the argument, and the result must survive
  // serialising.
  return page.evaluate(async ({ width, height, left, top, row, size, lines, paper }) => {
    const { document } = globalThis as unknown as Browser
    // A canvas does not wait for fonts and would draw with a substitute. Passing the text loads
    // the faces whose character ranges cover it.
    await document.fonts.load(`${size}px "Long Cang"`, lines.join(''))
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const context = canvas.getContext('2d')
    // Without a paper colour the canvas stays transparent, so the ink can be laid over another
    // picture.
    if (paper) {
      context.fillStyle = paper
      context.fillRect(0, 0, width, height)
    }
    // The seed comes from the text's length and the width, so an unchanged page gets the same
    // unevenness in each run. Math.random would change the pictures every time.
    let seed = lines.join('').length * 7919 + width
    const jitter = (by: number) => {
      // The product stays below 2^53, so the remainder is exact. The result lies between -by and
      // by. Each call moves the sequence on, so an added or reordered call shifts all later
      // strokes.
      seed = (seed * 48271) % 2147483647
      return (seed / 2147483647 - 0.5) * 2 * by
    }
    const boxes: [string, number, number, number, number][] = []
    context.fillStyle = '#20242b'
    context.font = `${size}px "Long Cang"`
    for (const [index, line] of lines.entries()) {
      let x = left + jitter(6)
      const y = top + index * row + size
      for (const character of line) {
        const advance = context.measureText(character).width
        context.save()
        // The origin moves to the middle of the character, so the turn of at most 0.035 radians,
        // about two degrees, happens around that point. The text then starts half its width to the
        // left.
        context.translate(x + advance / 2, y + jitter(size * 0.035))
        context.rotate(jitter(0.035))
        context.fillText(character, -advance / 2, 0)
        context.restore()
        // The box follows the even baseline and leaves out the character's own shift and turn.
        // With size 60 and baseline 240 it reaches from 189 to 249, exactly one size high.
        const box = [x, y - size * 0.85, x + advance, y + size * 0.15].map(Math.round) as [
          number,
          number,
          number,
          number,
        ]
        boxes.push([character, ...box])
        x += advance + size * 0.04
      }
    }
    return { picture: canvas.toDataURL('image/png'), boxes }
  }, one)
}

/** Speaks the sentences into one recording; answers each word with its times. */
function speak({ name, voices, sentences }: Recording): object {
  const folder = mkdtempSync(join(tmpdir(), 'strivo-voice-'))
  const rate = 22050
  const sounds: Buffer[] = []
  const sentenceTimes: { speaker: string; begin: number; words: [string, number, number][] }[] = []
  let samples = 0
  // The sound is 16-bit mono, two bytes a sample. The running count is the clock for all times:
  // now() turns 22050 samples into 1000 milliseconds.
  const add = (sound: Buffer) => {
    sounds.push(sound)
    samples += sound.length / 2
  }
  const now = () => Math.round((samples / rate) * 1000)
  for (const [speaker, text] of sentences) {
    const file = join(folder, 'one.wav')
    execFileSync('espeak-ng', ['-v', 'cmn', '-s', '260', '-p', String(voices[speaker] ?? 50), '-w', file, text])
    const begin = now()
    // Skips the 44 bytes of the WAV header, which would otherwise be heard as noise and counted as
    // 22 samples.
    add(readFileSync(file).subarray(44))
    const segments = [...new Intl.Segmenter('zh', { granularity: 'word' }).segment(text)].map(({ segment }) => segment)
    // espeak-ng reports no word times here, so the sentence's length is spread evenly over its
    // characters. Ten characters in 2000 ms get 200 each, and a word of two at the start runs from
    // 0 to 400. Punctuation takes its share too, so the last segment ends with the sound.
    const perCharacter = (now() - begin) / text.length
    let at = begin
    const timed = segments.map((segment): [string, number, number] => {
      const start = at
      at += segment.length * perCharacter
      return [segment, Math.round(start), Math.round(at)]
    })
    sentenceTimes.push({ speaker, begin, words: timed })
    // A pause of about a third of a second follows each sentence, the last one included, and
    // counts towards the duration. Rounding before doubling keeps whole samples.
    add(Buffer.alloc(Math.round(rate * 0.35) * 2))
  }
  const raw = join(folder, 'all.raw')
  writeFileSync(raw, Buffer.concat(sounds))
  // Raw sound has no header, so rate and channels must be told. The fixed serial number replaces
  // the random one of the Ogg stream, which would make the file differ in each run.
  const options = [
    '--quiet',
    '--raw',
    '--raw-rate',
    String(rate),
    '--raw-chan',
    '1',
    '--bitrate',
    '14',
    '--serial',
    '7',
  ]
  execFileSync('opusenc', [...options, raw, join(assets, `${name}.opus`)])
  rmSync(folder, { recursive: true })
  return { duration: now(), sentences: sentenceTimes }
}
