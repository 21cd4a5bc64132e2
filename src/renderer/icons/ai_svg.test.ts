import { afterEach, expect, test } from 'vitest'
import { createApp, h, nextTick, reactive } from 'vue'
import { type IconName, svgIconPlugin, AiSvg } from './ai_svg.ts'
import { ICON_TABLE } from './icon_table.ts'
import { prefixSvgIds } from './prefix_svg_ids.ts'

afterEach(() => document.body.replaceChildren())

function show(...props: Record<string, unknown>[]): HTMLElement {
  const place = document.body.appendChild(document.createElement('div'))
  createApp({ render: () => props.map((one) => h(AiSvg, one)) })
    .use(svgIconPlugin)
    .mount(place)
  return place
}

test('from first to last name, each entry is a drawing that the browser can read', () => {
  const names = Object.keys(ICON_TABLE)
  expect([names[0], names.at(-1)]).toEqual(['SVG_arrowDown', 'SVG_mentraChatInputAttachment'])
  const broken = Object.entries(ICON_TABLE).filter(([, markup]) => {
    const svg = new DOMParser().parseFromString(markup, 'image/svg+xml').documentElement
    return svg.tagName !== 'svg' || svg.getAttribute('fill') !== 'none' || !svg.querySelector('path, rect, circle')
  })
  expect(broken).toEqual([])
})

test.each(['SVG_sortCreate', 'SVG_sortAsc', 'SVG_sortList'] as const)(
  '%s has the colour that styles know it by',
  (name) => {
    expect(ICON_TABLE[name]).toContain('stroke="#3E68AA"')
  },
)

test('every copy of a drawing finds its own clip path', () => {
  const place = show({ name: 'SVG_cloud' }, { name: 'SVG_cloud' })
  const ids = [...place.querySelectorAll('clipPath')].map((path) => path.id)
  const used = [...place.querySelectorAll('[clip-path]')].map((shape) => shape.getAttribute('clip-path'))
  expect(new Set(ids).size).toBe(2)
  expect(used).toEqual(ids.map((id) => `url(#${id})`))
})

test('a changed name swaps the drawing and keeps the wrapper; names outside the table draw nothing', async () => {
  const props = reactive<{ name: IconName | ''; title: string }>({ name: 'SVG_noteTypeArrow', title: '排序' })
  const place = show(props)
  const wrapper = place.querySelector<HTMLElement>('.ai-svg')
  const first = wrapper?.innerHTML
  props.name = 'SVG_noteTypeArrowUp'
  await nextTick()
  expect(place.querySelector('.ai-svg')).toBe(wrapper)
  expect(wrapper?.title).toBe('排序')
  expect(wrapper?.innerHTML).not.toBe(first)
  for (const name of ['', 'SVG_mixCLOSE', 'constructor']) {
    Object.assign(props, { name })
    await nextTick()
    expect(wrapper?.innerHTML).toBe('')
  }
  // @ts-expect-error a name that the table lacks fails the build
  h(AiSvg, { name: 'SVG_none' })
})

test.each([
  ['no id', '<path d="M0 0"/>', 'p', '<path d="M0 0"/>'],
  ['no prefix', '<g id="a"/>', '', '<g id="a"/>'],
  ['empty id', '<g id=""/>', 'p', '<g id=""/>'],
  [
    'all references, quotes kept',
    `<g id='a'/><g fill="url(#a)" href="#a" xlink:href='#a'/><g fill="url('#a')"/>`,
    'p',
    `<g id='p-a'/><g fill="url(#p-a)" href="#p-a" xlink:href='#p-a'/><g fill="url('#a')"/>`,
  ],
  ['defined twice', '<g id="a"/><g id="a"/>', 'p', '<g id="p-a"/><g id="p-a"/>'],
  ['a dot is a dot', '<g id="a.b"/><g href="#axb"/>', 'p', '<g id="p-a.b"/><g href="#axb"/>'],
  ['a longer id stays whole', '<g id="a"/><g id="ab"/>', 'p', '<g id="p-a"/><g id="p-ab"/>'],
])('prefixSvgIds: %s', (_case, markup, prefix, scoped) => {
  expect(prefixSvgIds(markup, prefix)).toBe(scoped)
})
