import { fieldsOf } from '../../../../base/is_record.ts'
import type { NotifyMainMessage } from '../../../../base/page_notices.ts'
import { noticeKind } from '../../../../base/page_notices.ts'
import storag from '../../../../base/utils/storage_utils.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { requestSync } from '../../../shared/sync/sync_action.ts'
import { syncState } from '../../../shared/sync/sync_state.ts'
import { saveWebArticleOrganizeDraft } from '../../../shared/web_article_draft.ts'
import { openNoteLink } from '../links/note_links.ts'
import { handleDAdozSilentSync } from '../links/push_sync.ts'
import { openScheduleLink, openThingLink } from '../links/schedule_links.ts'
import { mayOpenAssistant, openAssistant } from './assistant_entry.ts'
import { sendPendingTab } from './settings_tab.ts'

/** Links open one after the other, so that the last one stays on screen. */
let links = Promise.resolve()

/** What other windows and the main process tell the layout; kinds of other listeners pass by. */
export function handleMainNotice(notice: NotifyMainMessage): void {
  switch (noticeKind(notice)) {
    case 'dadoz-message':
      handleDAdozSilentSync(notice, {
        currentUserId: storag.getUserId(),
        currentSn: storag.getUserInfo()?.detail.sn ?? '',
        inSync: syncState.inSync,
        requestSync,
      })
      break
    case 'open-note__detail':
      follow(notice, openNoteLink)
      break
    case 'open-schedule__detail':
      follow(notice, openScheduleLink)
      break
    case 'open-thing__detail':
      follow(notice, openThingLink)
      break
    case 'open-mentra-web-article-organize-draft':
      organizeArticle(notice)
      break
    case 'person-window-ready':
      sendPendingTab()
      break
    default:
  }
}

function organizeArticle({ data }: NotifyMainMessage): void {
  const { url } = fieldsOf(data)
  if (mayOpenAssistant()) {
    saveWebArticleOrganizeDraft(typeof url === 'string' ? url : '')
    void openAssistant()
  } else DoneMessage.warning('溪溪Tessary已关闭，请在设置中开启后使用')
}

function follow(
  { data }: NotifyMainMessage,
  open: (id: string, source: 'tessary' | 'note_detail') => Promise<void>,
): void {
  if (typeof data !== 'object' || data === null) return
  const { id, source_page: source } = data as { id?: unknown; source_page?: unknown }
  if ((typeof id !== 'string' && typeof id !== 'number') || id === '') return
  links = links
    .then(() => open(String(id), source === 'tessary' ? 'tessary' : 'note_detail'))
    .catch((error: unknown) => shell.logger.warn('[item_links] a link could not be opened', id, error))
}
