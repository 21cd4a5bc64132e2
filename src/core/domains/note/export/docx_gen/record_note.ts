/*
 * Turns a recording note into a Word document with a table of contents. Transcript, handwriting
 * and summaries are each gathered as a list of sections, empty when there is nothing to show, and
 * joined in that order. Only then are they numbered, so numbers and bookmark ids have no gaps and
 * the contents agree with the titles in the body. The chosen modules decide what is gathered and,
 * together with the sections found, whether the document is marked as containing AI text.
 */
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import {
  idOf,
  isVisibleHtml,
  type RecordSummaryTab,
  recordSummaryTabs,
  titleOf,
} from '../../../../../base/note_export/record_summary_tabs.ts'
import { filterTime } from '../../../../../base/utils/time_utils.ts'
import { buildAigcCustomProperties, shouldMarkRecordExportAsAigc } from '../aigc_label.ts'
import { RecordHandwriteExportComposer } from '../record_handwrite_export_composer.ts'
import { AI_TAB, chosenRecordPages, parseRecordModules } from '../record_modules.ts'
import { summaryOf, transcriptOf } from '../recording_texts.ts'
import { PARAGRAPH_RULES, transcriptParagraphs } from '../transcript_paragraphs.ts'
import { wordPicture } from './pictures.ts'
import { richHtml2WordJson } from './rich_html.ts'
import { textBlock, transcriptNodes } from './transcript_nodes.ts'
import type { WordDocument, WordTask } from './word_document.ts'
import type { RunStyle, WordJsonNode } from './word_json.ts'

/**
 * The module is kept beside the nodes because it later decides the page break, the AI label and
 * the marking of the document.
 */
interface Section {
  readonly module: string
  readonly title: string
  readonly nodes: readonly WordJsonNode[]
}

/**
 * The stored pages are cast to this shape without a check, which is why the paths stay unknown
 * until they are used.
 */
interface RecordPage {
  readonly pngPath?: unknown
  readonly imageList?: readonly { readonly imagePath?: unknown }[]
}

/** What was said, what was written meanwhile, and the summaries, each with its title and a line in the outline. */
export async function recordNote(job: WordTask): Promise<WordDocument> {
  const { prop, note } = job
  const chosen = parseRecordModules(job.modules)
  // An empty choice means that everything is wanted.
  const isChosen = (module: string) => !chosen.length || chosen.includes(module)
  const { time, translation } = fieldsOf(fieldsOf(note.content)['commonParams'])
  const labels = fieldsOf(translation)

  const sections = [
    ...(isChosen('trans') ? await transcript(job, trimmedText(labels['trans'])) : []),
    ...(isChosen('handwrite') ? await handwriting(job, trimmedText(labels['handwrite'])) : []),
    ...(await summaries(job, labels, isChosen, chosen.length > 0)),
  ]
  // With a choice, the requested modules are judged, even one that gave no section; without one,
  // the sections that were found.
  const isAigc = shouldMarkRecordExportAsAigc(chosen.length ? chosen : sections.map(({ module }) => module))
  // A second section titled 转写 becomes "2、转写" with the id section2, which the title node in the
  // body repeats so that the entry can point to it.
  const entries = sections.map(({ title }, place) => ({ title: `${place + 1}、${title}`, id: `section${place + 1}` }))
  return {
    nodes: [
      ...sections.flatMap(({ module, nodes }, place): WordJsonNode[] => {
        const { title = '', id = '' } = entries[place] ?? {}
        // a title alone at the foot of a page would be parted from the sheet that fills the next one
        const isOnNewPage = place === 0 || module === 'handwrite'
        return [{ type: 'title-link', val: title, id, aiLabel: module.startsWith(AI_TAB), isOnNewPage }, ...nodes]
      }),
      ...(isAigc ? [AI_NOTICE] : []),
    ],
    options: {
      toc: {
        noteName: prop.noteName ?? '',
        date: trimmedText(time) || `日期：${prop.createTime ? filterTime(prop.createTime) : ''}`,
        heading: trimmedText(labels['outline']) || '大纲',
        entries,
      },
      showPageNumber: true,
      ...(isAigc && { customProperties: buildAigcCustomProperties(NOTE_TYPE.RECORD, note.content) }),
    },
  }
}

const AI_NOTICE: WordJsonNode = {
  type: 'text',
  children: [{ val: '本文档中部分内容由AI生成', opt: { font_face: 'Arial', font_size: 9, color: '808080' } }],
  lopt: { align: 'center' },
}
const SPEAKER: RunStyle = { font_face: '微软雅黑', font_size: 11, bold: true, color: '000000' }

async function transcript({ note, texts, params }: WordTask, label: string): Promise<Section[]> {
  const items = await transcriptOf(note.content, texts)
  // Without items there is no section at all, even if the transcript was asked for, so no lone
  // title appears.
  if (!items.length) return []
  const nodes = transcriptNodes(transcriptParagraphs(items, PARAGRAPH_RULES.record), params, {
    body: { font_face: 'Arial', font_size: 12 },
    speaker: (name, time) =>
      textBlock([
        ...(time ? [{ val: time, opt: SPEAKER }] : []),
        ...(name ? [{ val: `「${name}」：`, opt: SPEAKER }] : []),
      ]),
  })
  // The label 音频转写 is shortened to the same title that a missing label gets.
  return [{ module: 'trans', title: !label || label === '音频转写' ? '转写' : label, nodes }]
}

/**
 * What remains of the task after the named fields is passed whole to the composer.
 */
async function handwriting({ note, params, pictures, ...folders }: WordTask, label: string): Promise<Section[]> {
  const { pageList } = fieldsOf(fieldsOf(note.content)['record'])
  if (!Array.isArray(pageList) || !pageList.length) return []
  const composer = new RecordHandwriteExportComposer(folders)
  const nodes: WordJsonNode[] = []
  for (const { pngPath, imageList = [] } of chosenRecordPages(pageList as RecordPage[], params)) {
    const page = pngPath ? wordPicture(await composer.getPngBuffer(pngPath)) : undefined
    // The reads run side by side, but the results keep the order of the list; a picture that was
    // not found is undefined and is skipped below.
    const others = await Promise.all(imageList.map(({ imagePath }) => pictures.read(imagePath)))
    // Each page's own image comes before the pictures listed with it, and each is a node of its
    // own, so they are never joined into a row.
    for (const picture of [page, ...others]) if (picture) nodes.push({ ...picture, align: 'center' })
  }
  return [{ module: 'handwrite', title: label || '手写笔记', nodes }]
}

/** Those that were asked for, or else all that have something to show. */
async function summaries(
  { note, texts, params, pictures }: WordTask,
  labels: Readonly<Record<string, unknown>>,
  isChosen: (module: string) => boolean,
  withEmpty: boolean,
): Promise<Section[]> {
  const sections: Section[] = []
  for (const tab of recordSummaryTabs(note.content)) {
    // A tab with an empty id would leave only the bare prefix, which names no single summary, so
    // it is passed over.
    const module = `${AI_TAB}${idOf(tab)}`
    if (module === AI_TAB || !isChosen(module)) continue
    const html = await summaryOf(tab, texts)
    // A summary that was asked for by name keeps its title even when it has no visible text;
    // without a choice, empty ones are dropped.
    if (!withEmpty && !isVisibleHtml(html)) continue
    const nodes = await richHtml2WordJson(html, {
      picture: pictures.ofImage,
      inlineImageMaxWidth: Number(params['inlineImageMaxWidth']) || undefined,
    })
    sections.push({ module, title: summaryTitle(tab, labels), nodes })
  }
  return sections
}

function summaryTitle(tab: RecordSummaryTab, labels: Readonly<Record<string, unknown>>): string {
  const title = tab.title?.trim()
  // For these two ids the translated label wins, then the tab's own title, then a fixed one; a
  // title of blanks counts as missing because it was trimmed.
  switch (idOf(tab)) {
    case '3':
      return trimmedText(labels['summary']) || title || '会议纪要'
    case '2':
      return trimmedText(labels['keypoint']) || title || '实时要点'
    default:
      return titleOf(tab)
  }
}

const trimmedText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')
