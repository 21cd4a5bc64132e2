/** The user's switch for the link to the notebook, which all windows of this computer share. */
import { fieldsOf } from '../../base/is_record.ts'
import { pageStorage } from '../../base/page_storage.ts'

const KEY = 'mentra:office-book-connection-enabled:v1'
const CHANGED = 'mentra:office-book-connection-changed'

const isOn = (stored: string | null): boolean => !['0', 'false'].includes(stored?.trim() ?? '')

/** On unless the user has switched it off. */
export const readOfficeBookConnectionEnabled = (): boolean => isOn(pageStorage.getText(KEY))

export function writeOfficeBookConnectionEnabled(enabled: boolean): void {
  pageStorage.setText(KEY, enabled ? '1' : '0')
  dispatchEvent(new CustomEvent(CHANGED, { detail: { enabled } }))
}

/** Also hears of changes in other windows. Gives the way to stop. */
export function watchOfficeBookConnectionEnabled(listener: (change: { enabled: boolean }) => void): () => void {
  const stop = new AbortController()
  const { signal } = stop
  const onChange = (event: Event) =>
    listener({ enabled: fieldsOf((event as CustomEvent<unknown>).detail).enabled !== false })
  addEventListener(CHANGED, onChange, { signal })
  addEventListener(
    'storage',
    ({ key, newValue }) => {
      if (key === KEY) listener({ enabled: isOn(newValue) })
    },
    { signal },
  )
  return () => stop.abort()
}
