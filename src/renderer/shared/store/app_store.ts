import { noteActions, noteState, numbleActions, numbleState } from './note_state.ts'
import { userActions, userState } from './user_state.ts'
import { viewActions, viewState } from './view_state.ts'

type State = typeof noteState & typeof numbleState & typeof viewState & typeof userState

const states: readonly object[] = [noteState, numbleState, viewState, userState]
const fields = states.flatMap((state) =>
  Object.keys(state).map((name) => [name, { get: () => Reflect.get(state, name) as unknown, enumerable: true }]),
)

/**
 * This page's view state and signed-in user. Read the fields in templates and computed values, where they are
 * tracked; change them only through the functions beside them, which also keep what must outlive the page.
 */
export const appStore = Object.freeze(
  Object.defineProperties(
    { ...noteActions, ...numbleActions, ...viewActions, ...userActions },
    Object.fromEntries(fields) as PropertyDescriptorMap,
  ),
) as Readonly<State> & typeof noteActions & typeof numbleActions & typeof viewActions & typeof userActions

export const useStore = (): typeof appStore => appStore
