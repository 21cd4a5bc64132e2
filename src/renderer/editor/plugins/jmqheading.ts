/*
 * Offers the left menu's entries for a block and keeps heading numbers in step with the text.
 * Switching a number on or off renumbers at once, in the same undo step; typing, new blocks, undo
 * and redo renumber in the next animation frame. The returned object gives other code the same
 * renumbering function.
 */
import { numberHeadings } from '../menus/heading_numbers.ts'
import type { MenuEntry } from '../menus/floating_menu.ts'
import { setupLeftMenu } from '../menus/left_menu.ts'
import { startNumberEntries } from '../menus/start_numbers.ts'
import { menuRegistry } from '../menus/ui_registry.ts'
import { addNumberMark, isHeading, isNumberedHeading, removeNumberMark } from '../model/headings.ts'
import { isListElement } from '../model/lists.ts'
import type { NoteEditor } from '../types.ts'

/**
 * Only a start value: `toggleNumber` renumbers all headings right after adding a mark with it.
 */
const PLACEHOLDER = '1.'

/** Numbers of headings, and the menu at the left of a block. */
export function headingPlugin(editor: NoteEditor) {
  const updateAllHeadTag = () => {
    if (!editor.removed) numberHeadings(editor.getBody())
  }
  const toggleNumber = (heading: HTMLElement) => {
    editor.undoManager.transact(() => {
      if (isNumberedHeading(heading)) removeNumberMark(heading)
      else addNumberMark(heading, PLACEHOLDER)
      updateAllHeadTag()
    })
    // Sent after the transaction, so that listeners for `input` learn of the change; the one below
    // then renumbers once more in the next frame.
    editor.dispatch('input', new InputEvent('input', { inputType: 'formatSetNumber' }))
  }
  menuRegistry(editor).addLeftQuickMenu('jmqheading', {
    fetch: (block) => {
      const { quickMenus } = menuRegistry(editor).getAll()
      // The registry's keys are in lower case, so `quickH1` is looked up as `quickh1`. A name that
      // is not registered adds no entry.
      const named = (...names: string[]): MenuEntry[] => names.flatMap((name) => quickMenus[name.toLowerCase()] ?? [])
      const numbers: MenuEntry[] = isHeading(block)
        ? [
            {
              text: 'Set number',
              icon: 'numbers',
              isActive: () => isNumberedHeading(block),
              onAction: () => toggleNumber(block),
            },
          ]
        : isListElement(block)
          ? startNumberEntries(editor, block)
          : []
      return [
        named('quickH1', 'quickH2', 'quickH3', 'quickP'),
        named('quickBulletlist', 'quickNumlist', 'quickTask'),
        numbers,
        named('quickAlign'),
        named('quickCut', 'quickCopy', 'quickDelete'),
      ]
    },
  })
  setupLeftMenu(editor)
  // Gathers events: ten inputs before the next frame lead to one pass.
  let isWaiting = false
  editor.on('input NewBlock Undo Redo', () => {
    if (isWaiting) return
    isWaiting = true
    requestAnimationFrame(() => {
      isWaiting = false
      // Checked inside the frame, since the editor can be removed while it waits. A note without a
      // `samp` element is not renumbered here.
      if (!editor.removed && editor.getBody().querySelector('samp')) editor.undoManager.amend(updateAllHeadTag)
    })
  })
  return { createNum: () => PLACEHOLDER, updateAllHeadTag }
}
