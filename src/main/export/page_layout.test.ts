import { expect, test } from 'vitest'
import type { MixturePrint } from '../../base/note_export/print_jobs.ts'
import { mixturePages } from './mixture_pages.ts'
import { pickPageBreak } from './page_breaks.ts'
import { assertCaptureSize, resolveCaptureTarget, resolveWindowSize } from './page_sizes.ts'

test.each([
  ['the last line that keeps clear of the edge', 0, 1000, [650, 700, 990], 5000, 990],
  ['no line in the lower part: right before the edge', 0, 1000, [650], 5000, 992],
  ['the last page ends with the text', 1000, 1200, [1100, 1180], 1200, 1180],
  ['the last page without a line', 1000, 1200, [], 1200, 1200],
  ['a page always advances', 0, 1, [], 3000, 1],
])('a page is cut at %s', (_case, start, limit, points, height, cut) => {
  expect(pickPageBreak(start, limit, points, height)).toBe(cut)
})

test('papers and pixels give the size of window and sheet', () => {
  expect(resolveWindowSize('a4')).toEqual({ width: 992, height: 1403 })
  expect(resolveCaptureTarget('A4')?.pointWidth).toBeCloseTo(595.28)
  expect([resolveWindowSize('B5'), resolveCaptureTarget('B5')]).toEqual([{ width: 340, height: 520 }, undefined])
  expect(resolveWindowSize({ width: 0, height: 900 })).toEqual({ width: 340, height: 900 })
  expect(() => assertCaptureSize({ width: 0, height: 100 })).toThrow('截图尺寸无效：0x100')
  expect(() => assertCaptureSize({ width: 8001, height: 10 })).toThrow('最大允许 8000x8000')
})

const print = (fields: Partial<MixturePrint>): MixturePrint => ({
  noteType: '20',
  title: '会',
  noteId: 'n',
  filepath: '/n.pdf',
  pagesNumbers: '',
  hwCount: [],
  moduleOrder: [],
  extraHtmls: [],
  ...fields,
})
const transcript = { module: 'audio', htmlPath: import.meta.filename, pageSize: { width: 1200, height: 1697 } } as const

test.each([
  ['a wide page is scaled down', { pagesNumbers: '0', hwCount: [2], sourceWidth: 1404 }, ['0..2 in 1200']],
  ['pages go by their ids', { pagesNumbers: '1,2', pageIds: [7, 0] }, ['1.7.2,2.0.2 in 794']],
  ['a note without a width; empty places are no pages', { pagesNumbers: '0,,2' }, ['0..2,2..2 in 794']],
  [
    'the transcript first when it is wanted so, as long as it is',
    {
      pagesNumbers: '1',
      hwCount: [3],
      sourceWidth: 1200,
      moduleOrder: ['audio', 'page', 'audio'],
      extraHtmls: [transcript],
    },
    ['transcript 1200x3024', '1..3 in 1200'],
  ],
  [
    'a transcript that no reader opens as one sheet',
    { extraHtmls: [{ ...transcript, pageSize: { width: 9000, height: 9000 } }] },
    ['transcript A4'],
  ],
  [
    'the printers share the pages, but none has a single one of many',
    { pagesNumbers: '0,1,2,3,4' },
    ['0..2,1..2 in 794', '2..2,3..2 in 794', '4..2 in 794'],
  ],
  [
    'a few pages are printed together',
    { pagesNumbers: Array.from({ length: 21 }, (_none, index) => index).join() },
    [
      ...[0, 5, 10, 15].map((at) => `${[0, 1, 2, 3, 4].map((place) => `${at + place}..2`).join()} in 794`),
      '20..2 in 794',
    ],
  ],
  ['a transcript that is gone', { extraHtmls: [{ ...transcript, htmlPath: '/gone.html' }] }, []],
] as const)('%s', async (_case, fields, sheets) => {
  const source = {
    port: 1,
    cachePath: '/data',
    printers: 4,
    measureHeight: async (_path: string, width: number) => (width > 1200 ? 19_201 : 3024),
  }
  const pages = await mixturePages(print(fields as Partial<MixturePrint>), source)
  const shown = pages.map(({ template, pageSize }) => {
    const { searchParams } = new URL(template, 'file:')
    const sheets = searchParams.get('sheets')
    if (sheets) return `${sheets} in ${searchParams.get('pageWidth')}`
    return `transcript ${typeof pageSize === 'object' ? `${pageSize.width}x${pageSize.height}` : pageSize}`
  })
  expect(shown).toEqual(sheets)
})
