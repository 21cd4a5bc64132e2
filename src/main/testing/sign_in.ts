import { setTimeout as delay } from 'node:timers/promises'
import { START_MS } from '../../../dev/time_limits.ts'
import type { LoginSessionRecord } from '../../base/page_records.ts'
import type { ProgramProcess } from './program_process.ts'

/** What is needed of the development cloud. */
interface Cloud<T extends LoginSessionRecord> {
  readonly control: { logIn(account: { userId: string }): T }
  readonly accounts: { loginAnswer(session: T): unknown }
}

/** Signs an account in as the login page does at its end, and waits for the notes. */
export async function signIn<T extends LoginSessionRecord>(
  program: ProgramProcess,
  cloud: Cloud<T>,
  userId: string,
): Promise<T> {
  const session = cloud.control.logIn({ userId })
  await windowsAre(program, 'login')
  const user = JSON.stringify(cloud.accounts.loginAnswer(session))
  await program.evaluate(
    'login',
    `loginBridge.saveUserInfo(${user}); shell.send('login_success', ${JSON.stringify(session)})`,
  )
  await windowsAre(program, 'main')
  return session
}

async function windowsAre(program: ProgramProcess, wanted: string): Promise<void> {
  for (const end = Date.now() + START_MS; ; await delay(50)) {
    const windows = (await program.windows()).join()
    if (windows === wanted) return
    if (Date.now() > end) throw new Error(`the windows are ${windows || 'none'}, not ${wanted}`)
  }
}
