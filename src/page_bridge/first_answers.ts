import type { FirstAnswersMember } from '../base/bridge_types.ts'
import { FIRST_FOLDERS_PATH, firstNotesPath, LIST_FILTER_KEY } from '../base/first_notes.ts'
import type { MainProcess } from './main_process.ts'

/**
 * Asks the core for folders and first notes while the page's own scripts still load, so that they are there when it
 * draws. Each answer is given once, and only for that very request: whoever asks again wants to know how it is now.
 */
export function firstAnswersMember(main: MainProcess): FirstAnswersMember {
  const ask = (path: string) => {
    // without an answer the page asks itself, and tells when that fails, too
    const answer = main.ask('core-call', { method: 'GET', path, body: '' }).then(
      (reply) => (reply.status === 200 ? reply : undefined),
      () => undefined,
    )
    return { path, answer }
  }
  const asked = new Map([
    ['folders', ask(FIRST_FOLDERS_PATH)],
    ['notes', ask(firstNotesPath(localStorage.getItem(LIST_FILTER_KEY)))],
  ])
  return {
    async takeFirstAnswer(what, path) {
      const first = asked.get(what)
      asked.delete(what)
      return first?.path === path ? first.answer : undefined
    },
  }
}
