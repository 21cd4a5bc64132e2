/*
 * Calls the operations the host uses and checks what comes back: pictures, Markdown, answers
 * through the object on window, handwriting results and pen strokes. Pictures are decoded again
 * and their pixels counted, since a valid image could still be blank. Trees are compared as short
 * strings such as R(A(A1) B), where brackets hold the children and _ is a node without shown text.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { markdownToMindTree } from './data/markdown.ts'
import { nodeTextsFor } from './engine/node_texts.ts'
import { createCanvas, loadImage } from './engine/pictures.ts'
import { branch, handwriting, inkPicture, shape, showMap } from './testing.ts'

async function measure(url: string) {
  const image = await loadImage(url)
  const context = createCanvas(image.width, image.height)
  context.drawImage(image, 0, 0)
  const { data } = context.getImageData(0, 0, image.width, image.height)
  let dark = 0
  // Each pixel takes four bytes; its red one is enough to tell black ink from a light ground.
  for (let at = 0; at < data.length; at += 4) if (data[at]! < 200) dark++
  return { width: image.width, height: image.height, dark }
}

test('the picture has twice the size of the map and shows handwriting; the thumbnail is at most 500', async () => {
  const { operations, mindMap } = await showMap(branch(handwriting('H', '')))
  const { width, height } = mindMap.renderer.bounds!
  const picture = await measure(await operations.getImgSync())
  // The picture adds 20 to each dimension before doubling: a map 100 wide gives 240.
  expect(picture).toMatchObject({ width: (width + 20) * 2, height: (height + 20) * 2 })
  // The factor 4 comes from doubling both directions, so more than 7200 pixels have to be dark.
  expect(picture.dark).toBeGreaterThan(90 * 20 * 4)
  // A chain of four levels is wider than it is high, so the width is what meets the limit.
  operations.setData(branch('R', branch('A', branch('B', 'C'))))
  expect((await measure(await operations.getThumbSync())).width).toBe(500)
})

test('a very tall map is no empty picture', async () => {
  const rows = Array.from({ length: 1500 }, (_, index) => branch({ uid: `n${index}`, text: '桥'.repeat(12) }))
  const { operations } = await showMap(branch('R', branch('桥'.repeat(12), branch('屋'.repeat(12), ...rows))))
  // Both heights are held at a fixed maximum. The dark pixels matter as much, because a browser
  // leaves a canvas beyond its size limit blank without throwing.
  for (const [url, height] of [
    [await operations.getImgSync(), 32_767],
    [await operations.getThumbSync(), 500],
  ] as const) {
    const picture = await measure(url)
    expect([picture.height, picture.dark > 100]).toEqual([height, true])
  }
})

// A map has one root, so a second top-level heading or bullet is dropped, as are plain words and
// an empty heading. Skipped levels close up: a third-level heading right below the first becomes
// its child, and a list item hangs on the heading above it.
test.each([
  ['# A\n## B\n### C\n## D', 'A(B(C) D)'],
  ['# A\n# B', 'A'],
  ['- a\n  - b\n- c', 'a(b)'],
  ['# A\n\nwords\n\n#\n\n### **B** `c` &amp; [d](e)\n1. f\n## G', 'A(B c & d(f) G)'],
  ['only words', ''],
])('Markdown %j', (markdown, expected) => {
  expect(shape(markdownToMindTree(markdown))).toBe(expected)
})

test('Markdown of a map reads back as the same map', async () => {
  // Texts that look like Markdown themselves, such as a number, a bullet or a rule, have to be
  // escaped to come back as text.
  const deep = branch('3', branch('1. x', branch('', branch('- y', 'two\nlines'))), '---', '[ ] z')
  const { operations, mindMap, shown } = await showMap(
    branch('# *R* <b> &amp; #', branch('', deep), branch(handwriting('H', '桥'))),
  )
  const before = shown()
  mindMap.execCommand('import_md', operations.getMarkDownSync())
  // Only the handwriting differs: it shows as _ before, and comes back as its recognised text.
  expect(shown()).toBe(before.replace(/_\)$/, '桥)'))
})

test('the notebook gets its answers, and one notice for a change', async () => {
  const device = {
    updateData: vi.fn<(...values: unknown[]) => void>(),
    onGetData: vi.fn<(...values: unknown[]) => void>(),
    onExportWordNote: vi.fn<(...values: unknown[]) => void>(),
    setPwBmp: vi.fn<(...values: unknown[]) => void>(),
  }
  // Set before the map is made, and removed after the test so that later tests run without it.
  window.Quillet_MindMap = device
  onTestFinished(() => {
    delete window.Quillet_MindMap
  })
  const { operations, mindMap, recorded } = await showMap(branch('A', '<B>', branch(handwriting('H', 'C'))), {
    deviceType: 'eink',
  })
  operations.getData('1')
  operations.exportWordNote()
  // The id goes in as a string and comes back as a number.
  expect(device.onGetData).toHaveBeenCalledWith(1, JSON.stringify(mindMap.getData()), 'A', '●A <B> C ')
  expect(JSON.parse(String(device.onExportWordNote.mock.lastCall?.[0])).value).toContain(
    '<b>&lt;B&gt;</b></li><li style="line-height: 2.2"><b>C</b>',
  )
  mindMap.execCommand('GO_TARGET_NODE', 'A')
  operations.insertChildNode()
  recorded()
  // Selecting a node and inserting a child add up to one notice.
  expect([device.updateData.mock.calls.length, device.setPwBmp.mock.calls]).toEqual([1, [['']]])
})

// Type 0 keeps the picture and puts the recognised text in _oldText; type 1 keeps only the text.
// In both the real line break goes, while the backslash before the n stays. A grey picture counts
// as having no ink and empties the node.
test.each([
  ['ink', 0, '#000', { text: '', _oldText: 'C:\\new桥', imageSize: { width: 50, height: 8 } }],
  ['as text', 1, '#000', { text: 'C:\\new桥', image: '' }],
  ['no ink', 0, '#808080', { text: '', _oldText: '', image: '', _showType: 0 }],
])('a handwriting result: %s', async (_case, showType, color, expected) => {
  const { operations, node } = await showMap(branch(handwriting('H', 'old')))
  const result = { uid: 'H', showType, bmpBase64: inkPicture(50, 8, color), text: 'C:\\new\n桥', expand: true }
  await operations.submitJsonEink(encodeURIComponent(JSON.stringify(result)))
  expect(node('H').data).toMatchObject(expected)
})

// The stroke ends at the middle of the named node, shifted by the two numbers. Ending on or just
// above another node moves B; ending on empty canvas adds a child to the right or a sibling below,
// and a diagonal does neither.
test.each([
  ['onto a node', 'eink', 'A', 0, 0, 'R(A(A1 B))'],
  ['above a node', 'eink', 'A', 0, -30, 'R(B A(A1))'],
  ['to the right', 'eink', 'B', 300, 0, 'R(A(A1) B(_))'],
  ['downward', 'eink', 'B', 0, 150, 'R(A(A1) B _)'],
  ['diagonal', 'eink', 'B', 150, 150, 'R(A(A1) B)'],
  ['on the desktop', 'electron', 'A', 0, 0, 'R(A(A1) B)'],
] as const)('a stroke from B %s', async (_case, deviceType, near, dx, dy, expected) => {
  const { operations, middleOf, shown } = await showMap(undefined, { deviceType })
  const [from, to] = [middleOf('B'), middleOf(near)]
  operations.submitDashedJson(JSON.stringify({ downX: from.x, downY: from.y, upX: to.x + dx, upY: to.y + dy }))
  expect(shown()).toBe(expected)
})

test('without data the default root is loaded; what is no map changes nothing', async () => {
  const { operations } = await showMap()
  operations.setData('')
  // The first text is not valid JSON, the second is valid but no map. Both must throw and leave
  // the default root loaded.
  for (const data of ['{', '{"children":[]}']) expect(() => operations.setData(data)).toThrow(/JSON|no mind map/)
  expect(operations.getAbstractAndTitle().title).toBe('中心主题')
  // Names have to match exactly: a longer tag or other capitals fall back to the simplified
  // Chinese texts.
  expect(['en-US', 'zh-Hant', 'zh-Hant-TW', 'EN'].map((name) => nodeTextsFor(name).edit)).toEqual([
    'Edit',
    '編輯',
    '编辑',
    '编辑',
  ])
})
