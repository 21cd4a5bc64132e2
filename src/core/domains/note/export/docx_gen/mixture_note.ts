/*
 * Builds the Word nodes for a note that consists of pages and a sound recording, taking only the
 * modules that the job asks for. Shown pages come first in their stored order, and the transcript
 * follows. A page's text is read from its stored file, turned into HTML by the page converter and
 * handed to the rich HTML walker, which asks back for each picture by the name worked out here.
 * The task object carries the readers, parameters and pictures through these steps, and nothing is
 * kept between calls.
 */
import { fieldsOf } from '../../../../../base/is_record.ts'
import {
  type FilesByRole,
  type MixtureNoteContent,
  type MixturePage,
  PAGE_STATE,
} from '../../../../../base/model/mixture_note_model.ts'
import { parseMixtureExportModules } from '../../../../../base/note_export/mixture_export_modules.ts'
import { PageTextConverter } from '../../../../../note_format/page_text/page_text_converter.ts'
import { PAGE_LOAD_OPTIONS } from '../../../../../note_format/page_text/page_text_options.ts'
import { PARAGRAPH_RULES, transcriptParagraphs } from '../transcript_paragraphs.ts'
import { drawnPagePictures } from './drawn_page.ts'
import type { HtmlElement } from './html_tree.ts'
import { richHtml2WordJson } from './rich_html.ts'
import { textBlock, transcriptNodes } from './transcript_nodes.ts'
import type { WordTask } from './word_document.ts'
import type { RunStyle, WordJsonNode } from './word_json.ts'

/** The text of the shown pages, each followed by its picture where somebody has written on it, then what was said. */
export async function mixtureNote(job: WordTask): Promise<WordJsonNode[]> {
  const modules = parseMixtureExportModules(job.modules)
  const { pages = [], audioSrc } = (job.note.content ?? {}) as Partial<MixtureNoteContent>
  const nodes: WordJsonNode[] = []
  if (modules.includes('page'))
    for (const [index, page] of pages.entries()) {
      // Hidden pages are skipped but still count: the index runs over the whole page list, so the
      // drawn files must line up with that list and not with the shown pages alone.
      if (page.pageState === PAGE_STATE.HIDDEN) continue
      nodes.push(...(await pageText(page, job)))
      const drawn = job.drawnPages?.files[index]
      if (drawn) nodes.push(...(await drawnPagePictures(drawn, page.hwSrc, job.pictures)))
    }
  if (modules.includes('audio')) nodes.push(...(await transcript(audioSrc, job)))
  return nodes
}

async function pageText(page: MixturePage, { texts, params, pictures }: WordTask): Promise<WordJsonNode[]> {
  const text = await texts.read(page.src['page.bin'])
  // A page without text gives no nodes here, yet its drawn picture is still added by the caller.
  if (!text) return []
  return richHtml2WordJson(pageHtml(text.replace(/^\uFEFF/, '')), {
    picture: (image) => pictures.read(pictureName(image, page.attachmentSrc)),
    inlineImageMaxWidth: Number(params['inlineImageMaxWidth']) || undefined,
    keepsEmptyLines: true,
  })
}

const INDENT_PX = 24

function pageHtml(text: string): string {
  try {
    // lines with pipes are a table only with the line below its head
    const eableTable = /^\|(?:\s*:?-+:?\s*\|)+\s*$/m.test(text)
    // One divider line anywhere, such as |---|:-:|, turns tables on for the whole page; a line
    // such as | a | b | alone does not.
    const converter = new PageTextConverter({ ...PAGE_LOAD_OPTIONS, indentPx: INDENT_PX, eableTable })
    converter.parse(text)
    return converter.render()
  } catch (cause) {
    throw new Error('内容解析异常，请重新编辑', { cause })
  }
}

/** The page lists its pictures under the names that its text gives them. */
function pictureName({ attributes }: HtmlElement, files: FilesByRole | undefined): string | undefined {
  try {
    // Broken encoding or broken JSON throws here, and so does taking a name from null; the catch
    // then falls back to the element's id.
    const { name } = JSON.parse(decodeURIComponent(attributes['data-data'] ?? '')) as { name?: unknown }
    if (typeof name !== 'string') return undefined
    // A mind map that is not listed gives undefined, while any other picture falls back to its own
    // name for the lookup among the note's resources.
    return attributes['data-title'] === 'mind_map' ? files?.[`mm_pic_${name}.png`] : (files?.[name] ?? name)
  } catch {
    return attributes['data-mce-jmq-id'] // a picture that does not say what it is has at most a name
  }
}

async function transcript(audioSrc: FilesByRole | undefined, { texts, params }: WordTask): Promise<WordJsonNode[]> {
  const { recordFragmentList } = fieldsOf(await texts.readJson(audioSrc?.['audio.json']))
  // Anything but an array counts as a recording without fragments.
  const items: unknown[] = Array.isArray(recordFragmentList) ? recordFragmentList : []
  return transcriptNodes(transcriptParagraphs(items, PARAGRAPH_RULES.mixture), params, {
    body: BODY,
    speaker: (name, time) =>
      textBlock([
        ...(time ? [{ val: `${time} `, opt: { font_face: '微软雅黑', font_size: 10, color: '999999' } }] : []),
        ...(name ? [{ val: name, opt: { ...BODY, color: '067BFF', back: 'E6F1FF' } }] : []),
      ]),
  })
}

const BODY: RunStyle = { font_face: '微软雅黑', font_size: 12 }
