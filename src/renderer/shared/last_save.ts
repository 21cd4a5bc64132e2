import { LAST_SAVE_EVENT } from '../../base/last_save.ts'

/** The window waits for `save`, a few seconds at most, before a logout or the program's end takes it away. When it gives false, the user is asked before the program ends. */
export function beforeWindowEnds(save: () => Promise<unknown>): void {
  window.addEventListener(LAST_SAVE_EVENT, (event) => (event as CustomEvent<Promise<unknown>[]>).detail.push(save()))
}
