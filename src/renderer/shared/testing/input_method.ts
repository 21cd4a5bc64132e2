import { cdp } from 'vitest/browser'

const devTools = cdp() as unknown as { send(method: string, params: object): Promise<unknown> }

/** Writes a word as an input method does: it stands in the field that has the focus, but is not finished. */
export const composeWord = (text: string) =>
  devTools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })

/** A key of which the input method makes this sign without composing. */
export const pressKey = (key: string, text: string) =>
  devTools.send('Input.dispatchKeyEvent', { type: 'keyDown', key, text })

/** Puts the finished word in the place of the composed one. */
export const finishWord = (text: string) => devTools.send('Input.insertText', { text })
