import { readdir } from 'node:fs/promises'
import { setTimeout as delay } from 'node:timers/promises'
import type { SyncDevice } from '../../src/core/testing/sync_device.ts'
import type { GoalTable } from './goal_table.ts'
import { Random } from './random.ts'

const WRITERS = 3
const LONGEST_LIFE_MS = 600

/** A note as its writer knows it: what the core said it has stored, and what was on its way. */
interface Written {
  stored: string
  sent: string
}

/** Kills the core again and again while notes are made and written in, and looks for what it had answered for. */
export async function measureKills(table: GoalTable, device: SyncDevice, kills: number): Promise<void> {
  const random = new Random(3)
  const notes = new Map<string, Written>()
  let count = 0
  const write = async () => {
    for (;;) {
      const text = `<p>第 ${(count += 1)} 次</p>`
      const noteId = notes.size && random.next() < 0.7 ? random.pick([...notes.keys()]) : undefined
      const known = noteId && notes.get(noteId)
      if (known && known.sent === known.stored) {
        known.sent = text
        await device.write(noteId, text)
        known.stored = text
      } else notes.set(await device.create(text, `第 ${count} 条`), { stored: text, sent: text })
    }
  }
  let lost = 0
  for (let kill = 0; kill < kills; kill++) {
    const writers = Array.from({ length: WRITERS }, () => write().catch(() => {})) // each ends with the core
    await delay(random.below(LONGEST_LIFE_MS))
    await device.crash()
    await Promise.all(writers)
    const listed = new Set((await device.ask('/list/list')).map(({ noteId }) => noteId))
    for (const [noteId, known] of notes) {
      const text = listed.has(noteId) ? await device.textOf(noteId) : ''
      if (text !== known.stored && text !== known.sent) lost += 1
      known.stored = known.sent = text
    }
  }
  const files = await readdir(device.core.folders.cacheRoot, { recursive: true })
  const damaged = files.filter((name) => name.includes('.damaged-')).length
  if (!notes.size) throw new Error('nothing was written before the kills')
  table.add(`unreadable files after ${kills} kills`, damaged, 0, '')
  table.add(`lost notes of ${notes.size} after ${kills} kills`, lost, 0, '')
}
