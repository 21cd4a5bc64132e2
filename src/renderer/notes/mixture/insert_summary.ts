import { MixtureAigcType } from '../../../base/model/note_model.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { leaveDoubleView } from '../editor_host/double_view.ts'
import { reportAction } from './mixture_summary.ts'
import { drawPage } from './page_host.ts'
import { noteContent, PageInfoModule } from './page_info.ts'
import { runPageCommand } from './page_operations.ts'
import { putPageText, storeEdits } from './page_saving.ts'
import { captureEditedPages } from './thumbnails.ts'

let insertion: Promise<void> | undefined

/** Makes the text beside the pages the note's last page; once, however often it is asked meanwhile. */
export function insertSummary(): Promise<void> {
  return (insertion ??= insert().finally(() => (insertion = undefined)))
}

async function insert(): Promise<void> {
  const { session } = PageInfoModule
  // the lines of a page stand close together
  const text = summaryAsPageText()
    .trimStart()
    .replace(/\n+(?=#{1,3} )/g, '\n\n')
  const last = noteContent.value.pages.length - 1
  if (!session || last < 0) return reportAction('insert_page', 'empty_pages')
  // what is typed meanwhile for the new page needs its text there
  const isAdded = await runPageCommand('add', last, '创建融合笔记失败', (at) => {
    void putPageText(session, at, text)
    // a long text needs a longer page, which is known when it is drawn
    PageInfoModule.renderer?.once('pageRendered', () => PageInfoModule.renderer?.refreshHwCount())
    drawPage()
  })
  if (session !== PageInfoModule.session) return
  if (!isAdded) return reportAction('insert_page', 'unknown')
  const { code } = await storeEdits(session)
  if (code !== 200) {
    DoneMessage.error('保存融合笔记内容失败')
    return reportAction('insert_page', 'save_content_failed')
  }
  reportAction('insert_page')
  if (session !== PageInfoModule.session) return
  await leaveDoubleView()
  await captureEditedPages(session)
}

function summaryAsPageText(): string {
  const { mixtureSummaryType, regularText, audioRecord, renderer } = PageInfoModule
  if (mixtureSummaryType === MixtureAigcType.Regular) return regularText
  const html = audioRecord?.html ?? ''
  return renderer?.html2markdown(html) || html
}
