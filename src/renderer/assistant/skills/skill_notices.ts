/** What the settings window tells the chat about skills: that they have changed, and which one to use next. */
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { firstText } from '../history_store/loose_values.ts'

const UPDATED = 'mentra:skills-updated'
const USED = 'mentra:use-skill'
/** Storage tells only the other windows; this one hears the event. */
const UPDATED_KEY = 'mentra:skills-updated:v1'
const PENDING_KEY = 'mentra:pending-skill:v1'

export function notifySkillsUpdated(): void {
  const ts = Date.now()
  store(UPDATED_KEY, () => pageStorage.setText(UPDATED_KEY, String(ts)))
  dispatchEvent(new CustomEvent(UPDATED, { detail: { ts } }))
  shell.send('notify_main', { event: UPDATED, data: { ts } })
}

/** After an install, an uninstall or another permission, in any window. Gives the way to stop. */
export const watchSkillsUpdated = (hear: () => void): (() => void) => watch(UPDATED, UPDATED_KEY, hear)

/** Asks the chat to put the skill into its composer. */
export function handSkillToChat(skillName: string): void {
  store(PENDING_KEY, () => pageStorage.setJson(PENDING_KEY, { skillName, ts: Date.now() }))
  dispatchEvent(new CustomEvent(USED, { detail: { skillName } }))
}

/** Takes the skill that waits, if any, and those to come; each is taken once. Gives the way to stop. */
export function takeHandedSkills(insert: (skillName: string) => void): () => void {
  const take = () => {
    const skillName = firstText(fieldsOf(pageStorage.getJson(PENDING_KEY)).skillName)
    pageStorage.remove(PENDING_KEY)
    if (skillName) insert(skillName)
  }
  take()
  return watch(USED, PENDING_KEY, take)
}

function watch(event: string, storageKey: string, hear: () => void): () => void {
  const hearStorage = ({ key, newValue }: StorageEvent) => key === storageKey && newValue && hear()
  addEventListener(event, hear)
  addEventListener('storage', hearStorage)
  return () => {
    removeEventListener(event, hear)
    removeEventListener('storage', hearStorage)
  }
}

function store(key: string, write: () => void): void {
  try {
    write()
  } catch (error) {
    shell.logger.warn(`[mentra] the other windows do not hear of ${key}`, error)
  }
}
