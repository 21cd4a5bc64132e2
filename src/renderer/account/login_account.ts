import { pageStorage } from '../../base/page_storage.ts'

/** The last login, as the form fills it in. */
interface LoginAccount {
  readonly username?: string
  readonly password?: string
}

export const readLoginAccount = () => pageStorage.getJson('loginAccount') as LoginAccount | undefined
export const keepLoginAccount = (account: LoginAccount): void => pageStorage.setJson('loginAccount', account)
