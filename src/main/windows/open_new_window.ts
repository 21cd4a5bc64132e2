import type { NewWindowRequest, WindowName } from '../../base/page_records.ts'
import { logger } from '../../base/node/logger.ts'
import { onPageMessage } from '../messaging/page_messages.ts'
import type { MainService } from '../main_context.ts'
import { articleWindow } from './article_window.ts'
import { readerManager } from './reader_manager.ts'
import {
  AddArticleWindow,
  AppUpdateWindow,
  ExportWindow,
  type OpeningRecord,
  PersonWindow,
  PreviewWindow,
  SecondaryWindow,
  TransferListWindow,
} from './secondary_window.ts'

/** By the names under which pages ask for them. Windows with a subject of their own add their line here. */
const WINDOWS: Readonly<Record<WindowName, { show(record: OpeningRecord): Promise<void> }>> = {
  personalCenter: new PersonWindow('personal-center'),
  feedback: new SecondaryWindow('feedback'),
  'feedback-list': new SecondaryWindow('feedback-list'),
  'transfer-list': new TransferListWindow('transfer-list'),
  export: new ExportWindow('export'),
  customPrev: new PreviewWindow('custom-prev'),
  addArticle: new AddArticleWindow('add-article'),
  appUpdater: new AppUpdateWindow('app-updater'),
  cloudeImageEditorDialog: new SecondaryWindow('cloud-image-choose'),
  article: articleWindow,
  cloud: new SecondaryWindow('cloud'),
  loginSet: new SecondaryWindow('login-set'),
  reader: readerManager,
  'nimble-star': new SecondaryWindow('nimble-star'),
  mentraSettings: new SecondaryWindow('mentra-settings'),
  thirdPartyVidiSettings: new SecondaryWindow('third-party-vidi-settings'),
}

/** Opens the window of this name, or brings it to the front. */
export async function openNewWindow(record: NewWindowRequest): Promise<void> {
  const window = Object.hasOwn(WINDOWS, record.name) ? WINDOWS[record.name] : undefined
  if (window) await window.show(record)
  else logger.warn('[new_window] there is no window of this name', record.name)
}

export const secondaryWindows: MainService = {
  register({ shell: { channels } }) {
    onPageMessage(channels, 'new_window', ({ sender }, record) => {
      openNewWindow({ ...record, parentId: sender.id, parent: sender.id }).catch((error: unknown) => {
        logger.error('[new_window] the window could not be opened', record.name, error)
      })
    })
  },
}
