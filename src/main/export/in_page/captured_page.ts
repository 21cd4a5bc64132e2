/** Pins the page to the size that is captured, so that it has neither margins nor scroll bars nor a moving scroll. */
export function injectCaptureLayoutCss(width: number, height: number): void {
  const size = `width: ${width}px !important; height: ${height}px !important;`
  const least = `min-width: ${width}px !important; min-height: ${height}px !important;`
  const scrolled = ['html', 'body', '#app', '#mixture-export-wrap', '#mixture-detail-wrap']
  const style = document.createElement('style')
  style.textContent = `
    html, body, #app { ${size} ${least} margin: 0 !important; scroll-behavior: auto !important; }
    html { overflow: auto !important; }
    body, #app { overflow: visible !important; }
    #mixture-export-wrap { ${size} overflow: hidden !important; }
    #mixture-detail-wrap { width: 100% !important; height: ${height}px !important; min-height: ${height}px !important; }
    ${scrolled.join(', ')} { scrollbar-width: none !important; }
    ${scrolled.map((one) => `${one}::-webkit-scrollbar`).join(', ')} { display: none; width: 0; height: 0; }`
  document.head.append(style)
}

/** Lays the whole page out: what loads only when it is scrolled to has been seen once. */
export async function prepareCaptureLayout(contentHeight: number, viewportHeight: number): Promise<void> {
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  // a hidden window may draw no frames
  const nextFrame = () => Promise.race([new Promise((resolve) => requestAnimationFrame(resolve)), pause(50)])
  document.documentElement.style.scrollBehavior = 'auto'
  for (const one of [document.documentElement, document.body]) one.scrollTop = 0
  window.scrollTo(0, 0)
  window.dispatchEvent(new Event('resize'))
  for (let frame = 0; frame < 2; frame++) await nextFrame()
  if (contentHeight > viewportHeight) {
    window.scrollTo(0, Math.min(viewportHeight, contentHeight - viewportHeight))
    await pause(120)
    window.scrollTo(0, 0)
  }
  await pause(100)
}

/** Offsets at which a page may end without cutting through a line. They are kept in the page, which may bring its own. */
export function collectPageBreakpoints(): number[] {
  const page = window as unknown as { __exportNotePageBreakpoints?: { version: number; points: number[] } }
  const own = page.__exportNotePageBreakpoints
  if (own?.version === 2) return own.points
  const LINE_PADDING = 2
  const { body, documentElement: root } = document
  const found = new Set<number>()
  const add = (offset: number) => {
    if (Number.isFinite(offset) && offset > 0) found.add(Math.round(offset))
  }
  const blocks =
    'h1, h2, h3, h4, h5, h6, p, li, tr, pre, blockquote, hr, .record-module-block, .record-module-content > *'
  for (const block of document.querySelectorAll(blocks)) {
    const box = block.getBoundingClientRect()
    if (!box.width || !box.height) continue
    add(box.bottom + window.scrollY + LINE_PADDING)
    const range = document.createRange()
    range.selectNodeContents(block)
    for (const line of range.getClientRects())
      if (line.width && line.height) add(line.bottom + window.scrollY + LINE_PADDING)
  }
  add(Math.max(body.scrollHeight, body.offsetHeight, root.scrollHeight, root.offsetHeight))
  const points = [...found].sort((a, b) => a - b)
  page.__exportNotePageBreakpoints = { version: 2, points }
  return points
}

export async function scrollViewport(x: number, y: number) {
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  const element = document.scrollingElement ?? document.documentElement
  const maxX = Math.max(0, element.scrollWidth - window.innerWidth)
  const maxY = Math.max(0, element.scrollHeight - window.innerHeight)
  const [left, top] = [Math.min(Math.floor(x), maxX), Math.min(Math.floor(y), maxY)]
  element.scrollTo(left, top)
  window.scrollTo(left, top)
  for (let frame = 0; frame < 2; frame++)
    await Promise.race([new Promise((resolve) => requestAnimationFrame(resolve)), pause(50)])
  await pause(top ? 120 : 40)
  return {
    x: Math.floor(window.scrollX),
    y: Math.floor(window.scrollY),
    maxX: Math.floor(maxX),
    maxY: Math.floor(maxY),
  }
}
