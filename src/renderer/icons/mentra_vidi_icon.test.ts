import { expect, onTestFinished, test } from 'vitest'
import { h, render } from 'vue'
import { ASSISTANT_GLYPHS } from './assistant_glyphs.ts'
import { MentraVidiIcon, type MentraVidiIconName } from './mentra_vidi_icon.ts'

function show(name: string): SVGSVGElement | null {
  const place = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => place.remove())
  render(h(MentraVidiIcon, { name: name as MentraVidiIconName, size: 24 }), place)
  return place.querySelector('svg')
}

test('every icon fills its box without leaving it; an unknown name keeps its place empty', () => {
  const misdrawn = Object.keys(ASSISTANT_GLYPHS).filter((name) => {
    const { x = 0, y = 0, width = 0, height = 0 } = show(name)?.getBBox() ?? {}
    return Math.max(width, height) < 6 || Math.min(x, y) < 0.6 || Math.max(x + width, y + height) > 15.4
  })
  expect(misdrawn).toEqual([])
  const empty = show('constructor')
  expect([empty?.childElementCount, empty?.getBoundingClientRect().width]).toEqual([0, 24])
})
