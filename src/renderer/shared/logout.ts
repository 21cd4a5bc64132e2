import { pageStorage } from '../../base/page_storage.ts'
import { getShell } from './page_shell.ts'

let isUnderWay = false
const farewells = new Set<() => void>()

/** For modules that hold a connection in the user's name: `end` closes it before the main process ends the login. */
export function beforeLogout(end: () => void): () => void {
  farewells.add(end)
  return () => farewells.delete(end)
}

/** Signs out, also for the next start. The main process goes on with the login window. */
export function logout(): void {
  if (isUnderWay) return
  isUnderWay = true
  try {
    const settings = pageStorage.getJson('loginSettings') as object | undefined
    pageStorage.setJson('loginSettings', { ...settings, autologin: false })
    for (const end of farewells) end()
    getShell().send('logout')
  } catch (error) {
    isUnderWay = false
    throw error
  }
}
