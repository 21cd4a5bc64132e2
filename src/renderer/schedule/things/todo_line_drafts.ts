import { defineOtherDrafts } from '../../notes/open/drafts.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { byId, changesOf, lateChangesOf, type LineChange, lineOf, type TodoLine } from './todo_lines.ts'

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
  syncedWith: () => 'things',
  async store(_key, { dirId, lines, stored }, isRestored) {
    const current = isRestored ? await coreApi.getThingsAll({}) : undefined
    if (current && (current.code !== 200 || !current.data)) return { code: 500, msg: current.msg }
    const saved = byId(stored.lines)
    const changes = current?.data
      ? lateChangesOf(saved, lines, byId(current.data.map(lineOf)))
      : changesOf(saved, lines)
    let refusal: string | undefined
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
  async follow({ stored }, { lines }) {
    const { code, msg, data = [] } = await coreApi.getThingsAll({})
    const current = byId(data.map(lineOf))
    const isStored = ({ id, content, done }: TodoLine) =>
      current.get(id)?.content === content && current.get(id)?.done === done
    const sent = changesOf(byId(stored.lines), lines).flatMap(({ line }) => line ?? [])
    stored.lines = [...byId([...stored.lines, ...sent.filter(isStored)]).values()]
    return { code, msg }
  },
})

const send = (dirId: string, { id, kind, fields }: LineChange) =>
  kind === 'add' ? coreApi.addThings({ ...fields, localId: dirId }) : coreApi.updateThings({ ...fields, id })
