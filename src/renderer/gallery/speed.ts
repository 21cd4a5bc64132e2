/** Measures 1,000 icons in a list, and dragging a panel beside 5,000 rows: open speed.html and read the page. */
import { useVirtualizer } from '@tanstack/vue-virtual'
import { createApp, defineComponent, h, nextTick, ref } from 'vue'
import { AiSvg, type IconName, svgIconPlugin } from '../icons/ai_svg.ts'
import { ICON_TABLE } from '../icons/icon_table.ts'
import ResizablePanel from '../shared/controls/resizable_panel.vue'
import '../shared/theme/reset.css'
import '../shared/theme/tokens.css'

const DRAG_FRAMES = 120
const names = Object.keys(ICON_TABLE) as IconName[]

function median(times: readonly number[]): string {
  return (times.toSorted((a, b) => a - b)[times.length >> 1] ?? 0).toFixed(1)
}

/** Until the list is laid out. */
async function drawIcons(): Promise<number> {
  const place = document.body.appendChild(document.createElement('div'))
  const start = performance.now()
  const list = () => Array.from({ length: 1000 }, (_, row) => h(AiSvg, { name: names[row % names.length] }))
  const app = createApp({ render: list }).use(svgIconPlugin)
  app.mount(place)
  await nextTick()
  place.getBoundingClientRect()
  const time = performance.now() - start
  app.unmount()
  place.remove()
  return time
}

/** 5,000 rows, of which only the visible ones are drawn, as every long list of the program does it. */
const Rows = defineComponent(() => {
  const frame = ref<HTMLElement>()
  const virtualizer = useVirtualizer({
    count: 5000,
    estimateSize: () => 32,
    getScrollElement: () => frame.value ?? null,
  })
  return () =>
    h('div', { ref: frame, style: 'flex:1;overflow:auto' }, [
      h(
        'div',
        { style: `position:relative;height:${virtualizer.value.getTotalSize()}px` },
        virtualizer.value
          .getVirtualItems()
          .map(({ index, start }) =>
            h('div', { key: index, style: `position:absolute;inset:${start}px 0 auto` }, [
              h(AiSvg, { name: 'SVG_richIcon' }),
              `廊桥选题会纪要 ${index}`,
            ]),
          ),
      ),
    ])
})

async function drag(): Promise<readonly number[]> {
  localStorage.removeItem('speed')
  const view = () =>
    h('div', { style: 'display:flex;height:600px' }, [
      h(ResizablePanel, { storageKey: 'speed' }, () => '笔记'),
      h(Rows),
    ])
  createApp({ render: view }).use(svgIconPlugin).mount('#app')
  const send = (target: EventTarget | null, type: string, clientX: number) =>
    target?.dispatchEvent(new MouseEvent(type, { clientX, bubbles: true, cancelable: true }))
  send(document.querySelector('.resize-handle'), 'mousedown', 280)
  const times: number[] = []
  let last = await nextFrame()
  for (let step = 0; step < DRAG_FRAMES; step += 1) {
    send(document, 'mousemove', 280 + Math.abs((step % 80) - 40) * 4)
    const now = await nextFrame()
    times.push(now - last)
    last = now
  }
  send(document, 'mouseup', 280)
  return times.slice(5)
}

async function nextFrame(): Promise<number> {
  return new Promise((resolve) => requestAnimationFrame(resolve))
}

await drawIcons()
const runs: number[] = []
for (let run = 0; run < 15; run += 1) runs.push(await drawIcons())
const frames = await drag()
const result = {
  icons: `median ${median(runs)} ms, best ${Math.min(...runs).toFixed(1)} ms`,
  frames: `median ${median(frames)} ms, worst ${Math.max(...frames).toFixed(1)} ms`,
}
document.body.append(Object.assign(document.createElement('pre'), { textContent: JSON.stringify(result, null, 2) }))
