/** Pages wait for this event to read what they are to show. */
export function handOverParameters(parameters: Record<string, string>): void {
  Object.assign(window, { queryParams: parameters })
  window.dispatchEvent(new CustomEvent('queryParamsReady', { detail: parameters }))
}

/** A page that cannot show its note says why in `exportError`, and never becomes ready. */
export function readReadiness(flag: string): { isReady: boolean; error: string } {
  const page = window as unknown as Record<string, unknown>
  const { exportError } = page
  return {
    isReady: document.readyState === 'complete' && page[flag] === true,
    error: typeof exportError === 'string' ? exportError : '',
  }
}

/** Pictures that the page was to show and could not get; a page of the program may know of more. */
export function countMissingPictures(): number {
  const { missingPictures = 0 } = window as unknown as { missingPictures?: number }
  return missingPictures + [...document.images].filter((one) => one.complete && !one.naturalWidth).length
}

/** Whether a print in one piece would be so large that it holds up the browser. Links within the page need one piece. */
export function isFullOfPhotos(): boolean {
  const pixels = [...document.images].reduce((sum, one) => sum + one.naturalWidth * one.naturalHeight, 0)
  return pixels > 20_000_000 && !document.querySelector('a[href^="#"]')
}

export function measurePage() {
  const { body, documentElement: root } = document
  const box = body.getBoundingClientRect()
  return {
    /** What is drawn and what can be scrolled to. */
    rendered: {
      width: Math.max(Math.ceil(box.width), body.scrollWidth, root.scrollWidth),
      height: Math.max(Math.ceil(box.height), body.scrollHeight, root.scrollHeight),
    },
    scrollable: {
      width: Math.max(body.scrollWidth, body.offsetWidth, root.scrollWidth, root.offsetWidth),
      height: Math.max(body.scrollHeight, body.offsetHeight, root.scrollHeight, root.offsetHeight),
    },
    /** Without the empty rest of the window. */
    content: Math.max(
      body.scrollHeight,
      Math.ceil(box.height),
      Math.ceil(document.getElementById('leanote-content')?.getBoundingClientRect().bottom ?? 0),
    ),
  }
}

/** The printer's own page size holds, and a page with a size of its own is cut there. */
export function pinPrintedSize(size?: { width: number; height: number }): void {
  const pinned = size
    ? `width: ${size.width}px; max-width: ${size.width}px; height: ${size.height}px; max-height: ${size.height}px;`
    : ''
  const style = document.createElement('style')
  style.textContent = `@page { size: auto; ${size ? 'margin: 0;' : ''} }
    html, body { overflow: hidden !important; scrollbar-width: none; }
    ::-webkit-scrollbar { display: none; }
    body { box-sizing: border-box; ${pinned} }`
  document.head.append(style)
}

/** Gives the outline the pages on which its entries were found; false when they stood there already. */
export function writeOutlinePages(pageByAnchor: Record<string, number>): boolean {
  let isChanged = false
  for (const item of document.querySelectorAll<HTMLElement>('[data-record-outline-anchor]')) {
    const found = String(pageByAnchor[item.dataset['recordOutlineAnchor'] ?? ''] ?? '')
    const shown = item.querySelector('[data-record-outline-page]')
    if (!found || !shown || shown.textContent === found) continue
    shown.textContent = found
    isChanged = true
  }
  return isChanged
}
