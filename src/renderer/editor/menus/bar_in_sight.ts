import type { NoteEditor } from '../types.ts'

const GAP = 8

/**
 * The core lays the bar of a selection beside one of its ends. When the selection fills the view, that is out of sight,
 * and a bar below the window's edge makes the whole window scroll.
 */
export function keepBarInSight(editor: NoteEditor): void {
  const observer = new MutationObserver(() => placeBar(editor))
  editor.on('init', () => {
    for (const sink of document.querySelectorAll('.tox-silver-sink'))
      observer.observe(sink, { subtree: true, childList: true, attributeFilter: ['style'] })
  })
  editor.on('remove', () => observer.disconnect())
}

function placeBar(editor: NoteEditor) {
  const bar = document.querySelector<HTMLElement>('.tox-pop')
  const box = bar?.querySelector('.tox-pop__dialog')?.getBoundingClientRect()
  const frame = editor.iframeElement?.getBoundingClientRect()
  if (!bar || !box?.height || !frame || !editor.hasFocus()) return
  const top = box.top - Number.parseFloat(bar.style.translate.split(' ')[1] ?? '0')
  const highest = Math.max(0, frame.top) + GAP
  const lowest = Math.min(window.innerHeight, frame.bottom) - GAP - box.height
  const wanted = editor.selection.isCollapsed() ? top : Math.max(highest, Math.min(top, lowest))
  const translate = wanted === top ? '' : `0px ${Math.round(wanted - top)}px`
  if (bar.style.translate !== translate) bar.style.translate = translate
}
