import { reactive, shallowRef } from 'vue'
import { DoneMessage } from '../../../shared/reset_message.ts'

interface PreferenceOwner<T> {
  read(): Promise<T>
  /** Answers false, or fails, when the value was not taken. */
  write(value: T): Promise<boolean> | void
  readonly failure?: string
}

/** A setting that another process owns. A choice shows at once; one that is refused gives way to the owner's value. */
export function usePreference<T>(owner: PreferenceOwner<T>) {
  const value = shallowRef<T>()

  async function load(): Promise<void> {
    try {
      value.value = await owner.read()
    } catch (error) {
      shell.logger.error('[preferences] a setting could not be read', error)
    }
  }

  async function choose(chosen: T): Promise<void> {
    if (value.value === undefined || chosen === value.value) return
    value.value = chosen
    try {
      if ((await owner.write(chosen)) !== false) return
    } catch (error) {
      shell.logger.error('[preferences] a setting could not be saved', error)
    }
    DoneMessage.error(owner.failure)
    await load()
  }

  void load()
  return reactive({ value, choose })
}
