import { expect, test } from 'vitest'
import { AnswerView } from './answer_view.ts'
import { handleCodeBlockClick } from './code_blocks.ts'

function draw(text: string): HTMLElement {
  const root = document.body.appendChild(document.createElement('div'))
  const view = new AnswerView(root)
  while (view.draw(text));
  view.finish()
  return root
}

test('code gets its label, colours and buttons, and loses the repeated language', async () => {
  const root = draw('```sh\nbash\necho "<b>甲</b>"\n```\n\n再见')
  expect(root.querySelector('pre')?.dataset.language).toBe('bash')
  await expect.poll(() => root.querySelector('.hljs-string')?.textContent).toBe('"<b>甲</b>"')
  const [wrap, copy] = root.querySelectorAll('button')
  handleCodeBlockClick(wrap as Element)
  expect(wrap?.title).toBe('禁用自动换行')
  handleCodeBlockClick(copy as Element)
  expect(copy?.title).toBe('已复制')
  expect(root.querySelector('code')?.textContent).toBe('echo "<b>甲</b>"\n')
})

test('code keeps every sign, and prices are no formulas', async () => {
  const root = draw('`a[0] * b ** $c$` 要 $5 到 $6，即 $x$ 元\n\n```js\nx = 2 * r ** 2 // **b** `c`\n```\n\n完')
  await expect.poll(() => root.querySelectorAll('.katex').length).toBe(1)
  expect(root.querySelector('p')?.textContent).toMatch(/^a\[0\] \* b \*\* \$c\$ 要 \$5 到 \$6，即 x/)
  expect(root.querySelector('pre code')?.textContent).toBe('x = 2 * r ** 2 // **b** `c`\n')
})

test('code of a language that has another name here is coloured all the same', async () => {
  const root = draw('```zsh-script\nif [ -f "$HOME/桥" ]; then echo "有"; fi\n```\n\n完')
  await expect.poll(() => root.querySelector('.hljs-string')).not.toBeNull()
})

test('formulas are set, and diagrams drawn as pictures; what cannot be read stays as its source', async () => {
  const root = draw(
    '面积 $a^2$，错 $\\frac{$。\n\n$$\na_1 < b_1\n$$\n\n```mermaid\ngraph LR\n  A[廊桥] --> B\n```\n\n```mermaid\n不是图\n```\n\n完',
  )
  await expect.poll(() => root.querySelectorAll('.katex').length).toBe(2)
  expect(root.querySelectorAll('.katex-display')).toHaveLength(1)
  expect(root.textContent).toContain('\\frac{')
  await expect.poll(() => root.querySelector('img')?.src).toMatch(/^data:image\/svg/)
  await expect.poll(() => root.querySelectorAll('[data-mermaid-render-failed]').length).toBe(1)
  expect(root.textContent).toContain('不是图')
})
