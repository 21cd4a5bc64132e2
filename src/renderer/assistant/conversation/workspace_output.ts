/** Whether an answer has put files into the assistant's folder that the user has not looked at. */
import { ref } from 'vue'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { firstText } from '../history_store/loose_values.ts'
import { hasStandaloneFileUriLine } from '../messages/reply_html.ts'

const UNREAD = 'mentra:orvel-workspace-output-unread:v1'

const marksOfAll = () => fieldsOf(pageStorage.getJson(UNREAD))

export const workspaceOutput = {
  isUnread: ref(false),

  loadForUser(): void {
    this.isUnread.value = firstText(fieldsOf(marksOfAll()[storag.getUserId()]).assistantId) !== ''
  },

  /** An answer names each file that it hands over in a line of its own. */
  markFromContent(assistantId: string, content: string): void {
    if (!hasStandaloneFileUriLine(content)) return
    this.isUnread.value = true
    store({ assistantId, updatedAt: Date.now() })
  },

  dismiss(): void {
    this.isUnread.value = false
    store(undefined)
  },
}

function store(mark: object | undefined): void {
  const userId = storag.getUserId()
  if (userId) pageStorage.setJson(UNREAD, { ...marksOfAll(), [userId]: mark })
}
