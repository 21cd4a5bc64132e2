import type { NoteEditor } from '../types.ts'

interface Counts {
  readonly words: number
  readonly characters: number
}

const CJK = '\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}\\p{Script=Hangul}'
/** Each Chinese, Japanese or Korean letter is a word; so is each run of other letters and digits. */
const WORD = new RegExp(`[${CJK}]|(?:(?![${CJK}])[\\p{L}\\p{N}\\p{M}'’_])+`, 'gu')
const INVISIBLE = /[\u200B\uFEFF\r\n]/g
const UPDATE_MS = 400

/** Counts words block by block, so that typing looks only at the block that changed. */
export function wordCountPlugin(editor: NoteEditor) {
  const known = new Map<Node, Counts>()
  const changed = new Set<Node>()
  let total: Counts = { words: 0, characters: 0 }
  let timer: ReturnType<typeof setTimeout> | undefined

  const note = (records: readonly MutationRecord[]) => {
    const body = editor.getBody()
    for (const { target, addedNodes, removedNodes } of records) {
      if (target === body) for (const node of [...addedNodes, ...removedNodes]) changed.add(node)
      else {
        let block: Node | null = target
        while (block && block.parentNode !== body) block = block.parentNode
        if (block) changed.add(block)
      }
    }
  }
  const refresh = () => {
    const body = editor.getBody()
    note(observer?.takeRecords() ?? [])
    let { words, characters } = total
    for (const block of changed) {
      const before = known.get(block)
      words -= before?.words ?? 0
      characters -= before?.characters ?? 0
      known.delete(block)
      if (block.parentNode !== body) continue
      const now = countText(linesOf(block))
      known.set(block, now)
      words += now.words
      characters += now.characters
    }
    changed.clear()
    total = { words, characters }
    return total
  }
  const announce = () => {
    timer = undefined
    if (!editor.removed) editor.dispatch('wordCountUpdate', { wordCount: refresh() })
  }
  let observer: MutationObserver | undefined
  editor.on('init', () => {
    observer = new MutationObserver((records) => {
      note(records)
      timer ??= setTimeout(announce, UPDATE_MS)
    })
    const body = editor.getBody()
    for (const block of body.childNodes) changed.add(block)
    observer.observe(body, { childList: true, characterData: true, subtree: true })
    announce()
  })
  editor.on('remove', () => {
    observer?.disconnect()
    clearTimeout(timer)
  })

  const ofSelection = () => countText(editor.selection.getContent({ format: 'text' }))
  const api = (counts: () => Counts) => ({
    getWordCount: () => counts().words,
    getCharacterCount: () => counts().characters,
  })
  return { body: api(refresh), selection: api(ofSelection) }
}

/** The words of two cells, of two lines of a list, or on both sides of a picture do not run together. */
function linesOf(block: Node): string {
  const nodes = document.createTreeWalker(block, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT)
  let text = ''
  do {
    const { nodeName, nodeValue } = nodes.currentNode
    text += nodeValue ?? (/^(?:LI|T[DH]|P|BR|IMG)$/.test(nodeName) ? '\n' : '')
  } while (nodes.nextNode())
  return text
}

function countText(text: string): Counts {
  let words = 0
  for (const _word of text.matchAll(WORD)) words++
  let characters = 0
  for (const _letter of text.replace(INVISIBLE, '')) characters++
  return { words, characters }
}
