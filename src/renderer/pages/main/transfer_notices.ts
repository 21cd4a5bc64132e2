import { h, type VNode } from 'vue'
import { noticeKind, type NotifyMainMessage } from '../../../base/page_notices.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { mainRouter } from '../../shared/main_router.ts'
import { resolveFilePortPush } from '../../drive/station/push_message.ts'
import { unseenItems } from '../../drive/station/unseen_items.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { appStore } from '../../shared/store/app_store.ts'
import { getPlatformName } from '../../shared/utils/common_utils.ts'

interface ReceivedFile {
  readonly msg?: string
  readonly name?: string
  /** Where the file lies, once it is here. */
  readonly filepath?: string
  readonly id?: string | number
  /** The button of a failure. */
  readonly use?: string
}

/** Files that have arrived, or have not, are told wherever the user is. */
export function showTransferNotice(notice: NotifyMainMessage): void {
  const file = (notice.data ?? {}) as ReceivedFile
  switch (noticeKind(notice)) {
    case 'dadoz-message':
      receivePush(notice)
      break
    case 'show-docu__number':
      unseenItems.value += 1
      break
    case 'docuSuccess': {
      const { filepath } = file
      const open = filepath ? [button('打开', () => openFile(filepath))] : []
      DoneMessage.html(describe(file, [...open, button('查看', showDocument)]), 'success')
      break
    }
    case 'docuError':
      DoneMessage.html(describe(file, [button(file.use ?? '重新下载', () => handleRetry(file.id))]), 'error')
      break
    case 'updateCloudStorage':
      void appStore.getStorage()
      break
    default:
  }
}

/** The file station is loaded when it is first needed: here, or with its view. */
function receivePush(notice: NotifyMainMessage): void {
  if (!resolveFilePortPush(notice, storag.getUserId(), getPlatformName())) return
  import('../../drive/station/station_pushes.ts')
    .then(({ handleFilePortPush }) => handleFilePortPush(notice))
    .catch((error: unknown) => shell.logger.error('[file_station] a push was not handled', error))
}

async function showDocument(): Promise<void> {
  if (!mainRouter.currentRoute.value.path.startsWith('/layout/book')) await mainRouter.push('/layout/book')
  appStore.updateActiveMenu('book')
  appStore.updateActiveBookMenu('book_fileport')
}

function openFile(path: string): void {
  shell.showItemInFolder(path)
}

/** An item that never got here has no id; the station's list has it. */
function handleRetry(id: string | number | undefined): void {
  if (id === undefined) void showDocument()
  else shell.send('notify_docu', { what: 'handleRetry', data: { id } })
}

/** Names come from other devices: they are shown as text. */
function describe({ msg, name }: ReceivedFile, buttons: readonly VNode[]): VNode {
  return h('div', { class: 'transfer-notice' }, [h('p', msg), h('p', { class: 'cut' }, name), ...buttons])
}

function button(label: string, act: () => unknown): VNode {
  const onClick = () => {
    void act()
    DoneMessage.close()
  }
  return h('button', { type: 'button', class: 'link-button', onClick }, label)
}
