/** The program under test: started as users start it, and asked by the test over its message pipe what it shows. */
import { mainReady } from '../main_context.ts'
import type { ShellWindow } from '../shell/window.ts'
import { nameOfWindow } from '../windows/window.ts'
import '../index.ts'

export interface TestRequest {
  readonly id: number
  readonly window: string
  /** Runs in the window's page. */
  readonly expression: string
}

export interface TestAnswer {
  readonly id: number
  readonly value?: unknown
  readonly error?: string
}

process.on('message', (request: TestRequest) => {
  answer(request).then(
    (value) => process.send?.({ id: request.id, value } satisfies TestAnswer),
    (error: unknown) => process.send?.({ id: request.id, error: String(error) } satisfies TestAnswer),
  )
})

/** Without a window's name: which windows there are, as "name", "name (hidden)" or "name (minimized)". */
async function answer({ window: name, expression }: TestRequest): Promise<unknown> {
  const { shell } = await mainReady
  const windows = [...shell.windows]
  const stateOf = (one: ShellWindow) => (!one.visible ? ' (hidden)' : one.isMinimized() ? ' (minimized)' : '')
  if (!name) return windows.map((one) => nameOfWindow(one) + stateOf(one)).toSorted()
  const window = windows.find((one) => nameOfWindow(one) === name)
  if (!window) throw new Error(`there is no window ${name}`)
  return window.evaluate(expression)
}
