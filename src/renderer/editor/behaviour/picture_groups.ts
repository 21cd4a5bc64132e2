import type { NoteEditor } from '../types.ts'

/** How many times a group is as wide as high: the pictures' own shapes added up. */
const RATIO = '--jmq-inline-ratio'

/** The browser writes words beside a group into it, where they would stand in a narrow column. They take it apart. */
export function setupPictureGroups(editor: NoteEditor): void {
  editor.on('input compositionend', ({ type }) => {
    const { startContainer: text, startOffset } = editor.selection.getRng()
    const group = text.nodeType === Node.TEXT_NODE && text.parentElement?.closest('picture')
    // at the end of a word the core may not have heard of it yet
    if (!group || (type === 'input' && editor.composing)) return
    editor.dom.remove(group, true)
    editor.selection.setCursorLocation(text, startOffset)
  })
}

/**
 * Small pictures side by side, with nothing else in their line, are stored as a group, which every device shows in one
 * line. What somebody has resized before keeps its size, and stays out.
 */
export async function groupPictures(editor: NoteEditor, added: HTMLImageElement): Promise<void> {
  const line = added.closest('p')
  if (!line || !editor.options.get('enable_image_mult_layout')) return
  const images = [...line.querySelectorAll('img')]
  if (images.length < 2) return
  // until then a picture has no size
  await Promise.allSettled(images.map((image) => image.decode()))
  const bottoms = new Set(images.map((image) => Math.round(image.getBoundingClientRect().bottom)))
  const isGroup =
    !editor.removed &&
    images.every((image) => image.parentElement?.closest('p') === line && image.naturalHeight && !hasOwnSize(image)) &&
    bottoms.size === 1 &&
    !/[^\s\uFEFF]/.test(line.textContent)
  if (!isGroup) return
  editor.undoManager.amend(() => {
    const group = line.querySelector('picture') ?? editor.dom.create('picture')
    if (!group.isConnected) images[0]?.before(group)
    group.append(...images)
    const ratio = images.reduce((sum, image) => sum + image.naturalWidth / image.naturalHeight, 0)
    editor.dom.setAttrib(group, 'style', `${RATIO}: ${Number(ratio.toFixed(4))};`)
  })
  editor.undoManager.dispatchChange()
}

const hasOwnSize = (image: HTMLImageElement) =>
  ['width', 'height'].some((side) => image.hasAttribute(side) || image.style.getPropertyValue(side))
