/*
 * Draws the image files of the sample notes into a folder, with a browser page for the drawing and
 * sharp for scaling and packing. `drawHandwriting` paints text on canvases and records where each
 * character stands, `drawPictures` takes screenshots of SVG drawings, and `drawThumbnails` stacks
 * files that are already in the folder. The thumbnails therefore come last. The other two may run
 * at the same time, but each needs a page of its own because both replace the page's content.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import type { Page } from 'playwright'
import sharp from 'sharp'
import { DRAWINGS, PAGE_LAYERS } from './drawings.ts'
import { HANDWRITTEN_PAGES, type HandwrittenPage } from './handwriting.ts'

/**
 * Output file, then its layers from top to bottom. Each layer must already be in the folder, or
 * sharp fails on the missing file.
 */
const THUMBNAILS: Readonly<Record<string, readonly string[]>> = {
  'kaogong_thumb.jpg': ['kaogong_title.png', 'kaogong_1.png'],
  'kaogong_2_thumb.jpg': ['kaogong_2.png'],
  'bridge_thumb.jpg': ['bridge_title.png', 'covered_bridge.jpg', 'bridge_1.png'],
  'bridge_2_thumb.jpg': ['mind_chapter.png'],
  'books_thumb.jpg': ['books_title.png', 'books_1.png'],
}

/** Writes the handwritten pages, where each character stands on them, and the small pictures of the notes. */
export async function drawHandwriting(page: Page, folder: string): Promise<void> {
  // The font has to be in the page before any writing. The screenshots below replace this content,
  // so they must wait until all handwriting is done.
  await page.setContent(`<style>${handFont()}</style>`)
  // All entries can share the page, since each draws on a canvas of its own.
  const boxes = await Promise.all(
    HANDWRITTEN_PAGES.map(async (one) => {
      const drawn = await write(page, one)
      // `toDataURL` puts a type and a comma before the base64 data.
      const png = Buffer.from(drawn.picture.split(',')[1] ?? '', 'base64')
      await sharp(png).png({ palette: true, colours: 12, effort: 1 }).toFile(join(folder, one.file))
      return [one.file, drawn.boxes] as const
    }),
  )
  writeFileSync(join(folder, 'handwriting.json'), JSON.stringify(Object.fromEntries(boxes)))
  for await (const [file, typed] of screenshots(page, PAGE_LAYERS)) {
    // The ink is found by name: `paper_thumb.jpg` would take `paper_hw_0.png`. It may not be
    // larger than the screenshot, or sharp refuses to lay it on top.
    const ink = join(folder, file.replace('thumb.jpg', 'hw_0.png'))
    // This needs a pipeline of its own, because sharp resizes before it composites, whatever the
    // order of the calls. In one pipeline the full-size ink would meet a picture only 420 wide.
    const whole = await sharp(typed)
      .composite([{ input: ink }])
      .toBuffer()
    await sharp(whole).resize({ width: 420 }).jpeg({ quality: 75 }).toFile(join(folder, file))
  }
}

export async function drawPictures(page: Page, folder: string): Promise<void> {
  for await (const [file, png] of screenshots(page, DRAWINGS)) {
    const picture = sharp(png)
    const small = file.endsWith('.png') ? picture.png({ palette: true, effort: 1 }) : picture.jpeg({ quality: 80 })
    await small.toFile(join(folder, file))
  }
}

/** One after another in the same page: opening a page takes longer than drawing one. */
async function* screenshots(
  page: Page,
  drawings: Readonly<Record<string, () => string>>,
): AsyncGenerator<readonly [file: string, png: Buffer]> {
  for (const [file, draw] of Object.entries(drawings)) {
    const svg = draw()
    // The size is read from the drawing's text, so width and height must stand side by side in
    // this order as whole numbers.
    const [, width, height] = /width="(\d+)" height="(\d+)"/.exec(svg) ?? []
    // A screenshot covers just the viewport, so that has to match the drawing, and the body's
    // margin has to go.
    await page.setViewportSize({ width: Number(width), height: Number(height) })
    await page.setContent(`<body style="margin:0">${svg}`)
    yield [file, await page.screenshot()]
  }
}

/** After the handwriting and the pictures that they show. */
export async function drawThumbnails(folder: string): Promise<void> {
  await Promise.all(Object.entries(THUMBNAILS).map(([file, parts]) => thumbnail(folder, file, parts)))
}

/** Small pictures of whole pages: the layers one below the other on white. */
async function thumbnail(folder: string, file: string, parts: readonly string[]): Promise<void> {
  // JPEG has no transparency, so the layers get their white before they are packed. The result
  // keeps the order of `parts`.
  const pictures = await Promise.all(
    parts.map((part) => sharp(join(folder, part)).flatten({ background: '#fff' }).resize({ width: 420 }).toBuffer()),
  )
  let top = 0
  const layers: { input: Buffer; left: number; top: number }[] = []
  for (const input of pictures) {
    layers.push({ input, left: 0, top })
    top += (await sharp(input).metadata()).height
  }
  // The paper is at least 560 high and grows with its layers. The title (51) and first page (338)
  // of `kaogong_thumb.jpg` come to 389, so that one is 560.
  const paper = { width: 420, height: Math.max(top, 560), channels: 3, background: '#fff' } as const
  await sharp({ create: paper }).composite(layers).jpeg({ quality: 75 }).toFile(join(folder, file))
}

/** The style sheet of the handwriting's font with its files inside, since a page without an address loads none. */
function handFont(): string {
  const sheet = createRequire(import.meta.url).resolve('@fontsource/long-cang/index.css')
  // Each match runs up to the semicolon, so other formats listed after the woff2 file are dropped
  // with it.
  return readFileSync(sheet, 'utf8').replaceAll(
    /url\(\.\/(files\/[^)]+\.woff2)\)[^;]*/g,
    (_all, file: string) =>
      `url(data:font/woff2;base64,${readFileSync(join(dirname(sheet), file)).toString('base64')})`,
  )
}

/** A box for each character: left, top, right, bottom in the picture's pixels. */
type Boxes = [string, number, number, number, number][]

/** What the drawing needs of the page; the root project knows no DOM. */
interface Canvas {
  getContext(kind: '2d'): {
    fillStyle: string
    font: string
    fillRect(x: number, y: number, width: number, height: number): void
    fillText(text: string, x: number, y: number): void
    lineWidth: number
    strokeStyle: string
    lineCap: string
    stroke(path: unknown): void
    measureText(text: string): { width: number }
    save(): void
    restore(): void
    translate(x: number, y: number): void
    rotate(angle: number): void
  }
  toDataURL(type: string): string
}
interface Window {
  Path2D: new (path: string) => unknown
  document: { fonts: { load(font: string, text: string): Promise<unknown> }; createElement(name: 'canvas'): Canvas }
}

/** Writes the lines in a hand that is never quite even. */
function write(page: Page, one: HandwrittenPage): Promise<{ picture: string; boxes: Boxes }> {
  // This function runs inside the browser and can't reach anything in this module: what it needs
  // must come in through `one`, and its result must survive serialisation.
  return page.evaluate(async ({ width, height, left, top, row, size, lines, paper, sketch }) => {
    const { document, Path2D } = globalThis as unknown as Window
    // A canvas doesn't wait for fonts. Passing all characters loads each part of the font that the
    // text needs.
    await document.fonts.load(`${size}px "Long Cang"`, lines.join(''))
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const context = canvas.getContext('2d')
    if (paper) {
      context.fillStyle = paper
      context.fillRect(0, 0, width, height)
    }
    Object.assign(context, { lineWidth: 6, lineCap: 'round', strokeStyle: '#20242b' })
    if (sketch) context.stroke(new Path2D(sketch))
    // The seed comes from the text and width, so a page looks the same on each run: eight
    // characters at width 1404 start with 8 * 7919 + 1404 = 64756.
    let seed = lines.join('').length * 7919 + width
    // Gives a number between -by and by. Each call moves the seed on, so an added call changes all
    // strokes after it.
    const jitter = (by: number) => {
      seed = (seed * 48271) % 2147483647
      return (seed / 2147483647 - 0.5) * 2 * by
    }
    const boxes: Boxes = []
    context.fillStyle = '#20242b'
    context.font = `${size}px "Long Cang"`
    for (const [index, line] of lines.entries()) {
      let x = left + jitter(6)
      const y = top + index * row + size
      for (const character of line) {
        const advance = context.measureText(character).width
        context.save()
        // The origin moves to the character's middle on the baseline, so that it turns around
        // itself and not around the page's corner.
        context.translate(x + advance / 2, y + jitter(size * 0.035))
        context.rotate(jitter(0.035))
        context.fillText(character, -advance / 2, 0)
        context.restore()
        // The box ignores the wobble and the turn. With size 60 and the baseline at 190 it reaches
        // from 139 to 199.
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
