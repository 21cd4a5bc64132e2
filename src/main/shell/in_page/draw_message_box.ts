/*
 * Builds a modal dialog from a title, a message, a detail and buttons, and turns the user's
 * reaction into one number. A button answers with its position; Escape and the cross of a warning
 * answer with `cancelId`. All of them go through close, which removes the dialog, restores the
 * focus and settles the promise. The box either lies over a page or, if `isAlone`, fills a window
 * of its own and then also sets the document's language, title and icon.
 */
import type { DrawnMessage } from '../drawn.ts'

/** Asks the user over the page, which is blocked meanwhile; settles with the number of the pressed button. */
export function drawMessageBox(box: DrawnMessage): Promise<number> {
  // The dialog stands in the page's own tree, so `all: revert` and `all: unset` are there to undo
  // what the page's styles do to these elements. Colours come from the page's variables where it
  // has them, else from the fallbacks.
  const STYLE = `
    .shell-message-box { all: revert; width: 400px; max-width: calc(100vw - 32px); box-sizing: border-box; border: 0;
      padding: 20px 24px; border-radius: var(--corner-3, 10px); color: var(--ink-1, light-dark(#1f232a, #e7ecf5));
      background: var(--float, light-dark(#fff, #2b323a)); font: var(--font-body, 14px/22px sans-serif); outline: none;
      box-shadow: var(--shadow, 0 0 0 1px #1f232a14, 0 12px 32px #1f232a1f); }
    .shell-message-box.alone { display: flex; flex-direction: column; width: 100vw; max-width: none; height: 100vh;
      max-height: none; border-radius: 0; box-shadow: inset 0 0 0 1px #80808040; color-scheme: light dark; }
    .shell-message-box.alone footer { margin-top: auto; }
    .shell-message-box::backdrop { background: var(--veil, #1f232a47); }
    .shell-message-box h1 { all: unset; display: block; font: 600 var(--font-head, 16px/24px sans-serif); }
    .shell-message-box p { all: unset; display: block; margin-top: 8px; max-height: 40vh; overflow: auto;
      white-space: pre-wrap; overflow-wrap: anywhere; color: var(--ink-2, light-dark(#41454d, #c6cdd8)); }
    .shell-message-box footer { all: unset; display: flex; justify-content: flex-end; gap: 8px; margin-top: 20px; }
    .shell-message-box button { all: unset; box-sizing: border-box; min-width: 72px; padding: 5px 16px; text-align: center;
      border-radius: var(--corner-2, 6px); cursor: default; box-shadow: inset 0 0 0 1px var(--line-control, light-dark(#b4b8bb, #595959)); }
    .shell-message-box button:hover { background: var(--hover, #1f232a0d); }
    .shell-message-box button.default { box-shadow: none; color: var(--on-face, #fff);
      background: var(--accent-face, light-dark(#284d83, #3d68ab)); }
    .shell-message-box button:focus-visible { outline: 2px solid var(--accent, #284d83); outline-offset: 2px; }
    .shell-message-box.warning { display: flex; flex-direction: column; padding: 16px 24px 34px; text-align: center;
      user-select: none; -webkit-app-region: no-drag; }
    .shell-message-box.warning:not(.alone) { width: 320px; min-height: 310px; }
    .shell-message-box.warning i { all: unset; width: 48px; margin: 20px auto 12px; border-radius: 50%; color: #fff;
      background: #e08a1e; font: 600 28px/48px sans-serif; }
    .shell-message-box.warning i + p { color: inherit; }
    .shell-message-box.warning p + p { font: var(--font-tiny, 12px/18px sans-serif); }
    .shell-message-box.warning footer { justify-content: center; gap: 14px; margin-top: auto; padding-top: 20px; }
    .shell-message-box.warning footer button { width: 110px; height: 36px; }
    .shell-message-box button.close { position: absolute; top: 12px; right: 12px; min-width: 30px; padding: 0;
      box-shadow: none; color: var(--ink-3, #878c94); font: 20px/30px sans-serif; }`

  // Only a document that holds nothing but the box may be changed like this; over a page these
  // lines would overwrite the page's own title.
  if (box.isAlone) {
    document.documentElement.lang = 'zh-CN' // else its punctuation stands in the middle of the line
    document.title = box.title
    document.head.append(Object.assign(document.createElement('link'), { rel: 'icon', href: box.icon }))
  }
  return new Promise((resolve) => {
    const focused = document.activeElement
    // the browser gives the focus back to a frame, not to the text in it
    const writtenIn = focused instanceof HTMLIFrameElement && focused.contentDocument?.activeElement
    const dialog = document.createElement('dialog')
    dialog.className = 'shell-message-box'
    dialog.classList.toggle('alone', box.isAlone)
    dialog.classList.toggle('warning', box.isWarning)
    dialog.ariaLabel = box.message
    dialog.ariaDescription = box.detail
    const style = document.createElement('style')
    style.textContent = STYLE
    // An empty text adds no element, so it leaves no gap. Setting textContent shows markup in a
    // message as plain characters.
    const add = (tag: string, text: string) => {
      if (!text) return
      const element = document.createElement(tag)
      element.textContent = text
      dialog.append(element)
    }
    dialog.append(style)
    add('h1', box.title)
    // The mark has to come right before the message: the styles find the message as `i + p` and
    // the detail as `p + p`.
    if (box.isWarning) add('i', '!')
    add('p', box.message)
    add('p', box.detail)
    const footer = document.createElement('footer')
    // dialog.close() comes first because it makes the browser return the focus to the frame; only
    // then can the focus go on to the text inside. It raises no cancel event, so the answer is not
    // given twice.
    const close = (answer: number) => {
      dialog.close()
      dialog.remove()
      if (writtenIn) writtenIn.closest<HTMLElement>('*')?.focus({ preventScroll: true })
      resolve(answer)
    }
    // With the buttons Save, Discard and Cancel and a `cancelId` of 2, pressing Discard answers 1
    // and Escape answers 2.
    for (const [index, label] of box.buttons.entries()) {
      const button = document.createElement('button')
      button.type = 'button'
      button.textContent = label
      button.classList.toggle('default', index === box.defaultId)
      // showModal looks for this mark when it sets the first focus, so Enter presses the default
      // button. It must be set before the dialog is shown.
      button.autofocus = index === box.defaultId
      button.addEventListener('click', () => close(index))
      footer.append(button)
    }
    dialog.append(footer)
    // The cross is not among `box.buttons` and has no position to answer with, so it counts as
    // cancelling. Added after the footer, it also comes last in the tab order.
    if (box.isWarning) {
      const cross = Object.assign(document.createElement('button'), { className: 'close', ariaLabel: '关闭' })
      cross.textContent = '×'
      cross.addEventListener('click', () => close(box.cancelId))
      dialog.append(cross)
    }
    // Escape raises this event. The browser's own closing is prevented, because it would neither
    // remove the dialog nor settle the promise.
    dialog.addEventListener('cancel', (event) => {
      event.preventDefault()
      close(box.cancelId)
    })
    // keys belong to the question, not to the page below it
    dialog.addEventListener('keydown', (event) => event.stopPropagation())
    // The dialog must be in the document before showModal, which throws otherwise. Its style
    // element is inside it and goes away with it.
    document.body.append(dialog)
    dialog.showModal()
  })
}
