/**
 * Measures large mind maps in the main window: 3,000 nodes, and 300 nodes of handwriting.
 *
 *   npx node dev/bench/mind_map.ts
 */
import sharp from 'sharp'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

const WORDS = '村里老木匠说桥不怕老怕没人走石墩迎水的一面是尖三节苗五牛头两套拱在这咬住'

const MEASURE = (name: string) => `(async () => {
  const frame = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  const until = async (isDone) => { while (!isDone()) await frame(); await frame() }
  const timed = async (act) => { const start = performance.now(); await act(); await frame(); return performance.now() - start }
  const rowOf = (name) => [...document.querySelectorAll('.g-list-item')].find((row) => row.textContent.includes(name))
  const open = async (name) => {
    rowOf(name).click()
    await until(() => window.JSHook?.getAbstractAndTitle?.().title === name)
  }
  const press = (key, more) =>
    document.activeElement.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }))
  await until(() => rowOf('${name}') && rowOf('小图'))
  // an open dialog would keep the keyboard
  for (const button of document.querySelectorAll('.el-dialog button')) if (button.innerText === '我知道了') button.click()
  const opening = []
  for (let run = 0; run < 3; run++) { await open('小图'); opening.push(await timed(() => open('${name}'))) }

  JSHook.setViewScale(100)
  document.querySelector('#mind_container').focus()
  press('a', { ctrlKey: true })
  press('Tab')
  const keys = []
  for (let run = 0; run < 15; run++) {
    for (const act of [() => document.execCommand('insertText', false, '桥'), () => press('Enter'), () => press('Enter')]) {
      keys.push(await timed(act))
      await new Promise((done) => setTimeout(done, 120))
    }
  }
  const undos = []
  for (let run = 0; run < 10; run++) undos.push(await timed(() => press('z', { ctrlKey: true })))
  const steps = JSHook.getHistoryData().historyList

  const canvas = document.querySelector('#mind_container > svg')
  const { left, top, width, height } = canvas.getBoundingClientRect()
  const mouse = (type, share) => canvas.dispatchEvent(new MouseEvent(type, {
    bubbles: true, button: 2, buttons: 2, clientX: left + width - 40, clientY: top + 30 + (height - 60) * share,
    ...(type === 'mousedown' && { clientX: left + 30 }),
  }))
  press('i', { ctrlKey: true })
  await frame()
  mouse('mousedown', 0)
  const moves = []
  for (let run = 1; run <= 40; run++) moves.push(await timed(() => mouse('mousemove', run / 40)))
  mouse('mouseup', 1)

  JSHook.switchOutline(true)
  const items = document.querySelectorAll('.outline-node-text')
  document.querySelector('.outline-view-content').focus()
  getSelection().collapse(items[items.length >> 1], 1)
  await new Promise((done) => setTimeout(done, 2000))
  const type = () => document.activeElement.dispatchEvent(
    new InputEvent('beforeinput', { inputType: 'insertText', data: '桥', bubbles: true, cancelable: true }))
  const outlineKeys = []
  for (let run = 0; run < 10; run++) {
    for (const act of [type, type, () => press('Enter'), () => press('Tab')]) {
      outlineKeys.push(await timed(act))
      await new Promise((done) => setTimeout(done, 120))
    }
  }
  if (document.querySelectorAll('.outline-node').length !== items.length + 10) throw new Error('the outline took no keys')
  JSHook.switchOutline(false)
  return { opening, keys, undos, moves, outlineKeys, steps }
})()`

const at = (times: readonly number[], share: number) =>
  times.toSorted((a, b) => a - b)[Math.floor((times.length - 1) * share)] ?? 0

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  program.start()
  await signIn(program, cloud, userId)
  await cloud.close()
  await makeNote('小图', [])
  for (const [name, what, count, makeNode] of [
    ['大图', '3,000 nodes', 3000, textNode],
    ['手写图', '300 handwriting nodes', 300, handwritingNode],
  ] as const) {
    await makeNote(name, await Promise.all(Array.from({ length: count }, (_none, index) => makeNode(index))))
    await table.calibrate()
    const times = (await program.evaluate('main', MEASURE(name))) as Record<
      'opening' | 'keys' | 'undos' | 'moves' | 'outlineKeys',
      number[]
    > & {
      steps: number
    }
    if (times.steps < 15) throw new Error(`the keys made only ${times.steps} steps`)
    table.add(`${what}: open`, at(times.opening, 0.5), 1000)
    table.add(`${what}: a key`, at(times.keys, 0.5), 50)
    table.add(`${what}: 9 of 10 keys`, at(times.keys, 0.9), 50)
    table.add(`${what}: undo`, at(times.undos, 0.5), 50)
    table.add(`${what}: 9 of 10 frames of the rectangle`, at(times.moves, 0.9), 34)
    table.add(`${what}: a key in the outline`, at(times.outlineKeys, 0.5), 50)
    table.add(`${what}: 9 of 10 keys in the outline`, at(times.outlineKeys, 0.9), 50)
  }
} finally {
  await program.remove()
}
table.print()

async function textNode(index: number): Promise<object> {
  return { text: `${WORDS.slice(index % 25).slice(0, 8)} ${index}` }
}

/** Of about the size that the notebook writes: 10 KB for each of the two pictures. */
async function handwritingNode(): Promise<object> {
  const noise = { type: 'gaussian', mean: 200, sigma: 60 } as const
  const png = await sharp({ create: { width: 480, height: 160, channels: 3, background: '#fff', noise } })
    .threshold(128)
    .png()
    .toBuffer()
  const bitmap = png.toString('base64')
  const image = `data:image/png;base64,${bitmap}`
  return { text: '', _showType: 0, _oldText: '桥', _bmpBase64: bitmap, image, imageSize: { width: 240, height: 80 } }
}

/** Six children to a node. */
async function makeNote(noteName: string, fields: readonly object[]): Promise<void> {
  const nodes = [{ text: noteName }, ...fields].map((data, index) => ({
    data: { ...data, uid: `n${index}` },
    children: [] as object[],
  }))
  for (const [index, node] of nodes.entries()) if (index) nodes[Math.floor((index - 1) / 6)]?.children.push(node)
  await program.evaluate(
    'main',
    `api.createMindNote(${JSON.stringify({ noteName })})
       .then(({ data }) => api.saveMindNote(data.noteId, ${JSON.stringify(JSON.stringify(nodes[0]))}))
       .then(({ code }) => code)`,
  )
}
