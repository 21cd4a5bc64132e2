import { defineOtherDrafts } from '../../notes/open/drafts.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { byId, changesOf, type LineChange, type TodoLine } from './todo_lines.ts'

/** What is written in the lists on the desktop, until it is stored. */

/** A list as the core has it, as far as it has answered. The drafts that were made in it share it. */
export interface StoredLines {
  lines: readonly TodoLine[]
}

interface LineDraft {
  readonly dirId: string
  readonly lines: readonly TodoLine[]
  readonly stored: StoredLines
}

/** By the list's id. */
export const lineDrafts = defineOtherDrafts<LineDraft>({
  type: 'todo-lines',
  async store(_key, { dirId, lines, stored }) {
    let refusal: string | undefined
    const changes = changesOf(byId(stored.lines), lines)
    // One after the other: other views list to-dos by the time at which they were made.
    for (const change of changes) {
      const { code, msg } = await send(dirId, change)
      if (code === 200)
        stored.lines = [...stored.lines.filter(({ id }) => id !== change.id), ...(change.line ? [change.line] : [])]
      else refusal ??= msg || '保存失败'
    }
    if (changes.length) shell.send('notify_main', { event: 'update_things', data: { localId: dirId } })
    return refusal === undefined ? { code: 200, msg: '' } : { code: 500, msg: refusal }
  },
})

const send = (dirId: string, { id, kind, fields }: LineChange) =>
  kind === 'add' ? coreApi.addThings({ ...fields, localId: dirId }) : coreApi.updateThings({ ...fields, id })
