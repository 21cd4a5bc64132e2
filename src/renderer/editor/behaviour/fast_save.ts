import type { NoteEditor } from '../types.ts'
import type { NoteSnapshots } from './undo_levels.ts'

const CUT = '<!--jmq-cut-->'
const BLOCKS_AT_ONCE = 300
/** Some milliseconds' work. */
const BLOCKS_WHILE_WRITING = 60
const EMPTY_NOTE = /^<p(?: data-id="[^"]*")?><br><\/p>$/

/**
 * Saving a long note writes out only the blocks that changed since the last time. Hosts save within seconds of each
 * letter, and typing must not wait for that.
 */
export function setupFastSave(editor: NoteEditor, snapshots: NoteSnapshots): void {
  /** What each block is saved as. */
  let known = new Map<string, string>()
  const serializer = editor.serializer
  const serialize = serializer.serialize.bind(serializer)

  const learn = (blocks: readonly string[]) => {
    if (!blocks.length) return
    const holder = editor.getDoc().implementation.createHTMLDocument('').createElement('div')
    holder.innerHTML = blocks.join(CUT)
    const parts = String(serialize(holder, { getInner: true, format: 'html' })).split(CUT)
    for (const [index, block] of blocks.entries()) known.set(block, joinBlanks(parts[index] ?? ''))
  }
  const unknown = (blocks: readonly string[]) => [...new Set(blocks)].filter((block) => !known.has(block))

  serializer.serialize = ((node: Element, args?: Parameters<typeof serialize>[1]) => {
    const isNote = node === editor.getBody() && args?.getInner && (args.format ?? 'html') === 'html' && !args.selection
    if (!isNote) return serialize(node, args)
    const blocks = snapshots.read()
    learn(unknown(blocks))
    known = new Map(blocks.map((block) => [block, known.get(block) ?? '']))
    const saved = blocks.map((block) => known.get(block)).filter(Boolean)
    return saved.length === 1 && EMPTY_NOTE.test(saved[0] ?? '') ? '' : saved.join('\n')
  }) as typeof serializer.serialize

  editor.savedBlocks = (nodes) => {
    const blocks = snapshots.of(nodes)
    learn(unknown(blocks))
    return blocks.flatMap((block) => known.get(block) || [])
  }

  editor.prepareSaving = async () => {
    const left = unknown(snapshots.read())
    // nobody writes in a hidden window, and it may be about to close
    while (left.length > BLOCKS_WHILE_WRITING && !document.hidden && !editor.removed) {
      learn(left.splice(0, BLOCKS_WHILE_WRITING))
      await scheduler.yield()
    }
  }

  // The first saving finds most of its work done.
  let idle = 0
  const prepare = (deadline: IdleDeadline) => {
    if (editor.removed) return
    const left = unknown(snapshots.read())
    if (deadline.timeRemaining() > 5) learn(left.splice(0, BLOCKS_AT_ONCE))
    if (left.length) idle = requestIdleCallback(prepare)
  }
  editor.on('SetContent', ({ selection }) => {
    cancelIdleCallback(idle)
    if (!selection) idle = requestIdleCallback(prepare)
  })
  editor.on('remove', () => cancelIdleCallback(idle))
}

/** Where an element was dropped, blanks can meet or end up at the edge of a line; read again they would be gone. */
function joinBlanks(html: string): string {
  return html
    .trim()
    .replace(/>[^<]* {2}[^<]*/g, (text) => text.replace(/ {2,}/g, ' '))
    .replace(/(<(?:p|h[123]|li|td|th)(?: [^>]*)?>) +/g, '$1')
    .replace(/ +(<\/(?:p|h[123]|li|td|th)>)/g, '$1')
}
