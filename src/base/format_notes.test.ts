import { expect, onTestFinished, test, vi } from 'vitest'
import { formatComplexNote } from './format-complex-note.ts'
import { formatRecordNote } from './format-record-note.ts'
import {
  extractNimblesFromContent,
  getComplexNimbleSourcesFromContent,
  mergeMixtureNimblesIntoContent,
  nimbleComplex2Local,
  nimbleMixture2Local,
} from './model/nimble_model.ts'

const stroke = (id: number, src: object) => ({ id, type: 0, src })
const blocksOf = (blocks: object[], version: unknown = 2) =>
  formatComplexNote({ version, pages: [{ id: 1, blocks }] }).pages[0]?.blocks

test.each([
  [
    'strokes that follow each other show once, by the last joined picture',
    blocksOf([stroke(1, { 'image.png': 'a' }), stroke(2, {}), stroke(3, { 'join_pen_writing.png': 'all' })]),
    [{ id: 3, _write: { image: 'all', text: '' } }],
  ],
  [
    'a block of another type ends the run',
    blocksOf([stroke(1, { 'image.png': 'a' }), { id: 2, type: 2, src: { txtContent: 't' } }, stroke(3, {})]),
    [
      { id: 1, _write: { image: 'a' } },
      { id: 2, _text: { text: 't' } },
      { id: 3, type: 10, _write: { image: '', text: '' } },
    ],
  ],
  [
    'the first version has pictures of its own',
    blocksOf([stroke(1, { 'image.png': 'a', 'bg_image.jpg': 'b' })], 1),
    [{ _write: { image: 'b' } }],
  ],
  [
    'only an image block of the mind map sort has a map',
    blocksOf([2, 1].map((specialType) => ({ id: 1, type: 3, specialType, src: { 'mind_map.json': 'm' } }))),
    [{ _image: { mind: 'm' } }, { _image: { mind: '' } }],
  ],
])('handwritten pages: %s', (_case, blocks, expected) => {
  expect(blocks).toMatchObject(expected)
})

test('content that breaks off half-way gives what could be read', () => {
  const complain = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  onTestFinished(() => complain.mockRestore())
  const pages = [{ id: 1, nimbleStarInfoList: [{ type: 0, deleteFlag: true }], blocks: [] }, { id: 2 }, null, { id: 3 }]
  expect(formatComplexNote({ pages }, true)).toMatchObject({ pages: [{ id: 1 }, { id: 2 }], nimbles: [{ type: 0 }] })
  expect(formatRecordNote({ text: {}, audio: {} })).toMatchObject({ textId: '', pages: [] })
  expect(complain).toHaveBeenCalledTimes(2)
})

test('a recording shows its stored names, never remote addresses', () => {
  const pageList = [
    { pngPath: 'https://x.example/f?fileid=p%2F1', imageList: [{ imagePath: 'i' }, {}] },
    { pngPath: 'own.png', imageList: [] },
  ]
  const audio = { audioPath: 'https://x.example/a', audioDuration: 3 }
  expect(formatRecordNote({ text: { onlineTransferTextPath: 't' }, audio, record: { pageList } })).toMatchObject({
    textId: 't',
    audio: '',
    audioDuration: 3,
    pages: [{ imageList: ['i'], pngPath: 'p%2F1' }, { pngPath: 'own.png' }],
  })
})

test.each([
  [{ isSelect: false, starFlag: true }, false],
  [{ starFlag: true }, true],
  [{ isSelect: '1' }, true],
  [{ isSelect: 2 }, false],
  [{ isSelect: 'yes' }, false],
])('the flag of a mark: %j', (item, starFlag) => {
  expect(nimbleComplex2Local({ content: 'c', ...item }, 'n')).toMatchObject({ starFlag, noteId: 'n', updateTime: 0 })
})

test('deleted, empty and other marks are no stars', () => {
  const star = { content: 'c', type: ' ', deleteFlag: false }
  const nimbleStarInfoList = [star, { ...star, deleteFlag: true }, { ...star, content: '' }, { ...star, type: 3 }]
  const content = { pages: [{ nimbleStarInfoList }], pageInfoList: [{ nimbleInfoList: [star] }] }
  expect(getComplexNimbleSourcesFromContent(content)).toEqual(Array(2).fill({ ...star, type: 0 }))
  expect(extractNimblesFromContent(content, 'n', '21')).toEqual([])
})

test('edited marks return to their own places in a page note', () => {
  const items = [{ id: 'a', content: '1' }, { index: 4, content: '2' }, { content: '3' }, { id: 'a', type: 3 }]
  const edited = [{ id: 'a', pageId: 7, delete: true }, { index: 4, pageId: 8 }, { pageId: 7 }].map((item) => ({
    ...nimbleMixture2Local({ ...item, content: 'old' }, 'n'),
    content: '新',
  }))
  const merged = mergeMixtureNimblesIntoContent({ pages: [{ id: '7', nimbleInfoList: items }] }, edited)
  expect(merged.pages[0]?.nimbleInfoList).toEqual([
    { id: 'a', pageId: 7, content: '新', updateTime: '0', isDelete: true, isSelect: false, type: 0 },
    items[1],
    { pageId: 7, content: '新', updateTime: '0', isDelete: false, isSelect: false, type: 0 },
    items[3],
  ])
})
