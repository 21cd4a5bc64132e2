import { filePortApi } from '../../shared/clients/file_port_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'

/** The calls that `api` has in the main window beyond those of every page. */
export const mainApi = {
  ...filePortApi,
  errorMsg: (message: string): void => DoneMessage.error(message),
}

type MainApi = typeof mainApi

declare module '../../shared/page_api.ts' {
  interface PageApi extends MainApi {}
}
