const HIGHLIGHT = 'kept-marks'

/** The browser marks text only where the focus is. Text kept here looks marked while a field has the focus. */
export function createKeptMarks() {
  let kept: Range | undefined
  let field: Element | null

  function drop() {
    kept = undefined
    CSS.highlights.delete(HIGHLIGHT)
  }

  return {
    drop,
    keepWhileIn(focusField: () => void, selection: Selection): void {
      kept = selection.getRangeAt(0).cloneRange()
      CSS.highlights.set(HIGHLIGHT, new Highlight(kept))
      focusField()
      field = document.activeElement
    },
    /** Makes it the browser's own again, in place of the focus. */
    giveBack(): void {
      if (!kept) return
      if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
      getSelection()?.setBaseAndExtent(kept.startContainer, kept.startOffset, kept.endContainer, kept.endOffset)
      drop()
    },
    /** Whether keys mean these marks: the field has none of its own. */
    areMeant: () => kept?.collapsed === false && document.activeElement === field && !!getSelection()?.isCollapsed,
  }
}
