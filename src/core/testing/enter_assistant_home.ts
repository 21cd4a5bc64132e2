import { join } from 'node:path'
import { onTestFinished } from 'vitest'
import { UserContext } from '../platform/runtime/user_context.ts'
import { AssistantHome } from './assistant_home.ts'

/** Points this process at new assistant folders, which go at the end of the running test. */
export async function enterAssistantHome(): Promise<AssistantHome> {
  const home = await AssistantHome.create()
  Object.assign(process.env, home.env)
  Object.assign(UserContext.getInstance(), { userId: 'u1', cachePath: join(home.appData, 'strivo', 'data', 'u1') })
  onTestFinished(() => home.remove())
  return home
}
