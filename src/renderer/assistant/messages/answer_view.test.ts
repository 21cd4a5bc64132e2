import { expect, test } from 'vitest'
import { AnswerView } from './answer_view.ts'

const ANSWER =
  '# 行程\n\n走**四座**桥\n\n| 日 | 桥 |\n| --- | --- |\n| 六 | 济川 |\n\n```js\nlet a = "<b>"\n\nb()\n```\n\n1. 一\n2. 二\n\n完'

function drawn(draw: (view: AnswerView, root: HTMLElement) => void): HTMLElement {
  const root = document.createElement('div')
  draw(new AnswerView(root), root)
  return root
}

test('an answer that grows keeps its finished blocks, and ends as it is drawn whole', () => {
  const grown = drawn((view, root) => {
    view.drawGrown(ANSWER.slice(0, 20))
    const heading = root.querySelector('h1')
    for (let end = 21; end <= ANSWER.length; end++) view.drawGrown(ANSWER.slice(0, end))
    expect(heading?.parentNode).toBe(root)
  })
  const shape = (root: HTMLElement) => [...root.querySelectorAll('h1, p, td, pre, li')].map((one) => one.textContent)
  expect(shape(grown)).toEqual(shape(drawn((view) => view.drawWhole(ANSWER))))
  expect(shape(grown)).toContain('济川')
})

test.each(['drawWhole', 'drawGrown'] as const)('%s lets an answer run and fetch nothing', (draw) => {
  const text =
    '<img src=x onerror=alert(1)> <b onclick="alert(1)">a</b> [b](javascript:alert(1))\n\n![c](http://127.0.0.1:1/secret.png)'
  const root = drawn((view) => view[draw](text))
  expect(root.querySelector('img, [onclick], [href^="javascript"]')).toBeNull()
  expect(root.querySelector('b')?.textContent).toBe('a')
})
