import { delay } from '../../src/base/async.ts'
import type { ProgramProcess } from '../../src/main/testing/program_process.ts'
import type { RunningCloud } from '../cloud/cloud.ts'

/** Starts the program and signs a new account in; gives its id once the main window is there. */
export async function startSignedIn(program: ProgramProcess, cloud: RunningCloud): Promise<string> {
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  program.start()
  const shows = async (window: string) => {
    while (!(await program.windows()).includes(window)) await delay(50)
  }
  await shows('login')
  const login = cloud.control.logIn({ userId })
  await program.evaluate(
    'login',
    `loginBridge.saveUserInfo(${JSON.stringify(cloud.accounts.loginAnswer(login))})
     shell.send('login_success', ${JSON.stringify(login)})`,
  )
  await shows('main')
  return userId
}
