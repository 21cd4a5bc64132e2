import { onTestFinished } from 'vitest'
import { AssistantHome } from './assistant_home.ts'

/** Points this process at new assistant folders, which go at the end of the running test. */
export async function enterAssistantHome(): Promise<AssistantHome> {
  const home = await AssistantHome.create()
  Object.assign(process.env, home.env)
  await home.signIn('u1')
  onTestFinished(() => home.remove())
  return home
}
