import { fileCloudApi, imageCloudApi } from '../../drive/cloud_apis.ts'
import { filePortApi } from '../../shared/clients/file_port_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'

/** The calls that `api` has in the main window beyond those of every page. */
export const mainApi = {
  ...fileCloudApi,
  ...imageCloudApi,
  ...filePortApi,
  errorMsg: (message: string): void => DoneMessage.error(message),
}

/** Every page lists the drive's files. */
type MainApi = Omit<typeof mainApi, 'getCloudFileList'>

declare module '../../shared/page_api.ts' {
  interface PageApi extends MainApi {}
}
