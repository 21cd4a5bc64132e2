import type { ExportParams } from '../../../../../base/note_export/export_messages.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import {
  idOf,
  isVisibleHtml,
  type RecordSummaryTab,
  recordSummaryTabs,
  titleOf,
} from '../../../../../base/note_export/record_summary_tabs.ts'
import { roleSeparation } from '../../../../../base/role_separation.ts'
import { escapeHtmlEntities, getUrlParamsString } from '../../../../../base/utils/string_utils.ts'
import { Pictures } from '../docx_gen/pictures.ts'
import type { TextFiles } from '../note_resources.ts'
import { RecordHandwriteExportComposer } from '../record_handwrite_export_composer.ts'
import { AI_TAB, chosenRecordPages, parseRecordModules } from '../record_modules.ts'
import { summaryOf, transcriptOf } from '../recording_texts.ts'
import { PARAGRAPH_RULES, transcriptParagraphs } from '../transcript_paragraphs.ts'
import { printedHtml } from './rich_page.ts'
import { transcriptHtml } from './transcript_html.ts'

interface RecordSource {
  /** The content of the recording's note. */
  readonly content: unknown
  readonly resPath: string
  readonly texts: TextFiles
  /** The install root. */
  readonly ctxPath: string
  readonly tempDirectory: string
  readonly params: ExportParams
}

interface RecordPage {
  readonly pngPath?: unknown
  readonly imageList?: readonly { readonly imagePath?: unknown }[]
  readonly paragraphList?: readonly { readonly beginTimeSecond?: number }[]
}

/** In the PNG a translated word stands in the place of the original. */
const PICTURE_RULES = { ...PARAGRAPH_RULES.record, minLength: PARAGRAPH_RULES.record.minLength - 1 }

interface PrintedRecord {
  readonly outline: string
  readonly content: string
  /** The modules that were asked for, or else all that the recording has. */
  readonly modules: readonly string[]
}

/** What was said, what was written meanwhile, and the summaries: each a part with a title and a line in the outline. */
export async function recordJson2Html(source: RecordSource, wanted: string): Promise<PrintedRecord> {
  const chosen = parseRecordModules(wanted)
  const modules = chosen.length ? chosen : await ownModules(source)
  const parts: { readonly key: string; readonly title: string; readonly html: string }[] = []
  for (const key of modules) {
    const part = await modulePart(source, key)
    if (part.html.trim()) parts.push({ key, title: `${parts.length + 1}.${part.label}`, html: part.html })
  }
  if (modules.length && !parts.length) throw new Error('没有可导出内容')
  return {
    modules,
    outline: parts.map(({ title }, place) => outlineItem(title, anchorOf(place))).join(''),
    content: parts.map(({ key, title, html }, place) => moduleBlock(key, title, anchorOf(place), html)).join(''),
  }
}

/** Everything in the order of time: the pages stand where they were written. */
export async function recordPicture({ content, resPath, texts }: RecordSource): Promise<string> {
  const pictures = new Pictures(resPath)
  const pageHtml = ({ pngPath, imageList = [] }: RecordPage) =>
    [nameOf(pngPath), ...imageList.map(({ imagePath }) => imagePath)]
      .filter(Boolean)
      .map((name) => bordered(pictures.addressOf(name)))
      .join('')
  let remaining = pagesOf(content)
  const parts: string[] = []
  let said: unknown[] = []
  const flush = () => {
    parts.push(transcriptHtml(transcriptParagraphs(said, PICTURE_RULES), { showTime: false }))
    said = []
  }
  for (const item of await transcriptOf(content, texts)) {
    const { endTimeMills } = fieldsOf(item)
    const isDue = ({ paragraphList }: RecordPage) =>
      (paragraphList?.[0]?.beginTimeSecond ?? Infinity) * 1000 <= Number(endTimeMills)
    const due = remaining.filter(isDue)
    if (due.length) {
      flush()
      parts.push(...due.map(pageHtml))
      remaining = remaining.filter((page) => !due.includes(page))
    }
    said.push(translated(item))
  }
  flush()
  return [...parts, ...remaining.map(pageHtml)].join('')
}

async function ownModules(source: RecordSource): Promise<string[]> {
  const { content, texts } = source
  const tabs: string[] = []
  for (const tab of recordSummaryTabs(content))
    if (idOf(tab) && isVisibleHtml(await summaryHtml(tab, source))) tabs.push(AI_TAB + idOf(tab))
  const hasTranscript = (await transcriptOf(content, texts)).length > 0
  return [...(hasTranscript ? ['trans'] : []), ...(pagesOf(content).length ? ['handwrite'] : []), ...tabs]
}

async function modulePart(source: RecordSource, key: string): Promise<{ label: string; html: string }> {
  const { content, resPath, texts, ctxPath, tempDirectory, params } = source
  if (key === 'audio') return { label: '', html: '' }
  if (key === 'trans') {
    const paragraphs = transcriptParagraphs(await transcriptOf(content, texts), PARAGRAPH_RULES.record)
    return { label: '转写', html: transcriptHtml(paragraphs, params) }
  }
  if (key === 'handwrite') {
    const composer = new RecordHandwriteExportComposer({ resPath, ctxPath, tempDirectory })
    const pictures = new Pictures(resPath)
    const images: string[] = []
    for (const { pngPath, imageList = [] } of chosenRecordPages(pagesOf(content), params)) {
      if (pngPath) images.push(await composer.getPngDataUri(pngPath))
      images.push(...imageList.flatMap(({ imagePath }) => (imagePath ? pictures.addressOf(imagePath) : [])))
    }
    return { label: '手写笔记', html: images.map(bordered).join('') }
  }
  const id = (key.startsWith(AI_TAB) ? key.slice(AI_TAB.length) : key).trim()
  const tab = recordSummaryTabs(content).find((one) => id && idOf(one) === id)
  const html = tab ? await summaryHtml(tab, source) : ''
  return tab && isVisibleHtml(html) ? { label: summaryLabel(tab, params), html } : { label: '', html: '' }
}

const summaryHtml = async (tab: RecordSummaryTab, { resPath, texts }: RecordSource): Promise<string> =>
  printedHtml(await summaryOf(tab, texts), { resPath })

function summaryLabel(tab: RecordSummaryTab, { summaryTabLabels, moduleLabels }: ExportParams): string {
  const id = idOf(tab)
  const given = fieldsOf(summaryTabLabels)[id] || fieldsOf(moduleLabels)[AI_TAB + id]
  if (typeof given === 'string' && given) return given
  return id === '3' ? '纪要' : titleOf(tab)
}

function pagesOf(content: unknown): readonly RecordPage[] {
  const { pageList } = fieldsOf(fieldsOf(content)['record'])
  return Array.isArray(pageList) ? (pageList as RecordPage[]) : []
}

/** Some pages are stored as the address from which the notebook sent them. */
const nameOf = (stored: unknown): unknown =>
  typeof stored === 'string' && stored.includes('http') ? getUrlParamsString(stored, 'fileid') : stored

function translated(item: unknown): unknown {
  const fields = fieldsOf(item)
  const isTranslated =
    fields['content'] && fields['translate'] && roleSeparation.isTranslateModel(Number(fields['type']))
  return isTranslated ? { ...fields, content: fields['translate'], translate: '' } : item
}

const anchorOf = (place: number): string => `record-module-anchor-${place + 1}`

const bordered = (source: string): string => `<div class="just-border"><img src="${source}" alt=""></div>`

function moduleBlock(key: string, title: string, anchor: string, html: string): string {
  const name = key.replace(/[^\w-]/g, '-')
  const isOwn = key === 'trans' || key === 'handwrite'
  const notice = isOwn ? '' : '<div class="record-module-ai-label">内容由AI生成</div>'
  return (
    `<section class="record-module-block record-module-block--${name}" id="${anchor}" data-record-module-anchor="${anchor}">` +
    `<h2 class="record-module-title">${escapeHtmlEntities(title)}</h2>${notice}` +
    `<div class="record-module-content${isOwn ? '' : ' mce-content-body'}">${html}</div></section>`
  )
}

/** The page number is written in once the printed document shows it. */
const outlineItem = (title: string, anchor: string): string =>
  `<li class="record-export-outline-item" data-record-outline-anchor="${anchor}">` +
  `<span class="record-export-outline-text"><a class="record-export-outline-link" href="#${anchor}">${escapeHtmlEntities(title)}</a></span>` +
  `<span class="record-export-outline-leader"></span>` +
  `<span class="record-export-outline-page" data-record-outline-page></span></li>`
