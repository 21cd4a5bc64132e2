import { expect, onTestFinished, test } from 'vitest'
import { createApp } from 'vue'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { failedAnswer } from '../conversation/failed_answers.ts'
import { AnswerView, followAnswerLink, readyPart, releaseAnswer, viewOfAnswer } from './answer_view.ts'
import AssistantMarkdown from './assistant_markdown.vue'
import { extractNoteItemBlocks } from './note_items.ts'

const ANSWER =
  '# 行程\n\n走**四座**桥\n\n| 日 | 桥 |\n| --- | --- |\n| 六 | 济川 |\n\n```js\nlet a = "<b>"\n\nb()\n```\n\n1. 一\n2. 二\n\n完'

function drawn(draw: (view: AnswerView, root: HTMLElement) => void): HTMLElement {
  const root = document.createElement('div')
  draw(new AnswerView(root), root)
  return root
}

const drawAll = (view: AnswerView, text: string) => {
  while (view.draw(text));
}
const shape = (root: HTMLElement) => [...root.querySelectorAll('h1, p, td, pre, li')].map((one) => one.textContent)

test('an answer that grows keeps its finished blocks, and ends as it is drawn at once', () => {
  const grown = drawn((view, root) => {
    drawAll(view, ANSWER.slice(0, 20))
    const heading = root.querySelector('h1')
    for (let end = 21; end <= ANSWER.length; end++) drawAll(view, ANSWER.slice(0, end))
    expect(root.contains(heading)).toBe(true)
  })
  expect(shape(grown)).toEqual(shape(drawn((view) => drawAll(view, ANSWER))))
  expect(shape(grown)).toContain('济川')
})

test('an answer that grows shows no signs that are still to become something else', () => {
  const text =
    '见[纪要](strivo://note/local12)。\n\n| 日 | 桥 |\n| - | - |\n| 六 | 济川 |\n\n- 甲\n  - [ ] 乙\n10. 丙\n\n## 丁'
  drawn((view, root) => {
    for (let end = 1; end <= text.length; end++) {
      const ready = readyPart(text.slice(0, end))
      expect(ready.startsWith(view.drawn)).toBe(true)
      drawAll(view, ready)
      for (const block of root.querySelectorAll('p, li, td, h2'))
        expect(block.textContent).not.toMatch(/strivo:|[-#|]|^\s*\d/)
    }
    expect(root.querySelector('p')?.textContent).toBe('见纪要。')
  })
})

test('a long answer is drawn in steps, and its message takes over what is drawn', () => {
  const text = `${ANSWER}\n\n`.repeat(100)
  const live = document.createElement('div')
  const view = new AnswerView(live)
  expect(view.draw(text)).toBe(true)
  const heading = live.querySelector('h1')
  releaseAnswer(view)
  const kept = document.createElement('div')
  drawAll(viewOfAnswer(kept, text.trim()), text.trim())
  expect(kept.contains(heading)).toBe(true)
  expect(kept.querySelectorAll('h1')).toHaveLength(100)
})

test('two quotes stay apart, the lines of one do not', () => {
  const text = '> 一\n> 二\n\n> 三\n> 四\n\n> 五'
  const starts = (root: HTMLElement) => [...root.querySelectorAll('.starts-quote')].map((one) => one.textContent)
  expect(starts(drawn((view) => drawAll(view, text)))).toEqual(['三', '五'])
  const grown = drawn((view) => {
    for (let end = 1; end <= text.length; end++) drawAll(view, text.slice(0, end))
  })
  expect(starts(grown)).toEqual(['三', '五'])
})

test('what belongs to an item of a list stands below its words', () => {
  const text =
    '1. 一\n\n   甲\n    - 二\n\n      乙\n   ```js\n   if (a)\n     b()\n   ```\n   > 丙\n\n   | 丁\\|己 |\n   | --- |\n2. 三\n\n戊'
  const root = drawn((view) => {
    for (let end = 1; end <= text.length; end++) drawAll(view, text.slice(0, end))
  })
  const depths = [...root.querySelectorAll<HTMLElement>('p, pre, .table-scroll')].map((block) => [
    block.textContent.trimStart(),
    block.style.getPropertyValue('--item-depth'),
  ])
  expect(depths).toEqual([
    ['甲', '1'],
    ['乙', '2'],
    ['if (a)\n  b()\n', '1'],
    ['丙', '1'],
    ['丁|己', '1'],
    ['戊', ''],
  ])
})

test('an answer runs and fetches nothing', () => {
  const text =
    '<img src=x onerror=alert(1)> <b onclick="alert(1)">a</b> [b](javascript:alert(1))\n\n![c](http://127.0.0.1:1/secret.png)'
  const root = drawn((view) => drawAll(view, text))
  expect(root.querySelector('img, [onclick], [href^="javascript"]')).toBeNull()
  expect(root.querySelector('b')?.textContent).toBe('a')
})

test('a note that is being written shows its card alone', () => {
  const start = '@@@{"noteName":"廊桥","createTime":1776236802000,"type":"writer"}\n'
  const text = `写好了。\n\n${start}# 廊桥\n\n桥屋有**十五间**。\n\n- 一\n@@@\n再见`
  const times = new Set<string | null | undefined>()
  const root = drawn((view, element) => {
    for (let end = 1; end <= text.length; end++) {
      drawAll(view, text.slice(0, end))
      times.add(element.querySelector('.note-item-time')?.textContent)
    }
  })
  expect([...times]).toEqual([undefined, '生成中', expect.stringContaining('2026-04-15')])
  const blocks = [...root.querySelectorAll(':scope > :not(.answer-part), :scope > .answer-part > *')].map(
    (one) => `${one.classList[0] ?? one.localName} ${one.textContent}`,
  )
  expect(blocks).toEqual(['p 写好了。', expect.stringMatching(/^note-item 廊桥/), 'p 再见'])
})

test.each([
  ['is stopped', (written: string) => written],
  ['fails', (written: string) => failedAnswer(written, '连接中断')],
])('the note of an answer that %s ends there', async (_case, end) => {
  const root = document.createElement('div')
  const content = end('@@@{"noteName":"廊桥","createTime":1776236802000,"type":"writer"}\n桥屋有')
  const page = createApp(AssistantMarkdown, { content })
  onTestFinished(() => page.unmount())
  page.mount(root)
  await expect.poll(() => root.querySelector('.note-item-time')?.textContent).toContain('2026-04-15')
  expect(extractNoteItemBlocks(content, { allowDangling: true })).toMatchObject([{ body: '桥屋有' }])
})

test('a picture of this computer is shown, one on another is not fetched', () => {
  const links =
    '[丙](file:///w/c.md) [丁](file://host/d.md) [戊](/w/%E6%A1%A5%20e.md) [己](C:\\w\\.x\\f.md) [庚](//host/g.md) [辛](\\\\host\\h.md)'
  const pictures = '![一](/w/%E6%A1%A5.png)\n\n![二](https://a.cn/c.png?x=1)'
  const others = ['file:////host/i.png', 'file:///%5C%5Chost/j.png', 'file:///.//host/k.png']
  const tags = others.map((one) => `<img src="${one}">`)
  const blocks = ['file:///w/a.png', '![b](file://host/b.png)', pictures, links, ...others, ...tags]
  const root = drawn((view) => drawAll(view, blocks.join('\n\n')))
  const shown = [...root.querySelectorAll('img')].map((one) => one.getAttribute('src'))
  expect(shown).toEqual(['file:///w/a.png', 'file:///w/%E6%A1%A5.png'])
  expect(root.querySelector('a[href="https://a.cn/c.png?x=1"]')?.textContent).toBe('二')
  expect([...root.querySelectorAll('a[href$=".md"]')].map((one) => one.getAttribute('href'))).toEqual([
    'file:///w/c.md',
    'file:///w/%E6%A1%A5%20e.md',
    'file:///C:/w/.x/f.md',
  ])
})

test('the card of a file has the icon of its kind', () => {
  const root = drawn((view) => drawAll(view, 'file:///w/%E6%A1%A5.docx\n\n完'))
  const parts = [...(root.querySelector('.file-md-item')?.children ?? [])].map(
    (one) => one.textContent || one.localName,
  )
  expect(parts).toEqual(['svg', '桥.docx', '打开方式'])
})

test('the name of a file that ends a growing answer stands on one line', async () => {
  await import('./messages.css')
  const root = drawn((view, element) => {
    element.className = 'answer'
    drawAll(view, 'file:///w/廊桥与木拱桥.docx')
  })
  const list = Object.assign(document.createElement('div'), { className: 'message-list' })
  list.append(root)
  document.body.append(list)
  onTestFinished(() => list.remove())
  const name = document.createRange()
  name.selectNodeContents(root.querySelector('.file-md-item') ?? root)
  expect(name.getClientRects()).toHaveLength(1)
})

test('no style rule has everything beside a new message styled anew', async () => {
  await import('./messages.css')
  await import('../../editor/frame/content_style.ts')
  const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules].map(({ cssText }) => cssText))
  expect(rules.filter((text) => /\.tox-notification__body > /.test(text))).not.toEqual([])
  expect(rules.filter((text) => /\* [+~] \*/.test(text))).toEqual([])
})

test.each([
  ['strivo://Note/12%3A3?from=x', [{ event: 'open-note__detail', data: { id: '12:3' } }]],
  ['strivo://thing/%20', []],
])('the link %s opens its item', (address, notices) => {
  fakeBridge.reset()
  const root = drawn((view, element) => {
    drawAll(view, `[廊桥](${address})`)
    element.addEventListener('click', followAnswerLink)
  })
  root.querySelector('a')?.click()
  expect(fakeBridge.sentOn('notify_main')).toMatchObject(notices)
})
