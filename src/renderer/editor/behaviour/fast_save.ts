import type { NoteEditor } from '../types.ts'
import type { NoteSnapshots } from './undo_levels.ts'

const CUT = '<!--jmq-cut-->'
const BLOCKS_AT_ONCE = 300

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
    for (const [index, block] of blocks.entries()) known.set(block, (parts[index] ?? '').trim())
  }
  const unknown = (blocks: readonly string[]) => [...new Set(blocks)].filter((block) => !known.has(block))

  serializer.serialize = ((node: Element, args?: Parameters<typeof serialize>[1]) => {
    const isNote = node === editor.getBody() && args?.getInner && (args.format ?? 'html') === 'html' && !args.selection
    if (!isNote) return serialize(node, args)
    const blocks = snapshots.read()
    learn(unknown(blocks))
    known = new Map(blocks.map((block) => [block, known.get(block) ?? '']))
    return [...blocks.map((block) => known.get(block)).filter(Boolean)].join('\n')
  }) as typeof serializer.serialize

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
