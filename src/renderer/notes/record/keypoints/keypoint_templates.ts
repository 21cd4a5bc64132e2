import { markdownToEditorHtml } from '../../../../note_format/page_text/page_text_converter.ts'
import { type CleanHtml, cleanHtml, setHtml } from '../../../shared/html/clean_html.ts'
import type { KeypointItem, KeypointTask } from './keypoint_content.ts'
import { formatKeypointTime, KeypointGlobals } from './keypoint_globals.ts'
import { keypointText } from './keypoint_texts.ts'

/** The paragraphs of this item that hold a "#" are labels. */
const LABELS = '能力标签'

/** The class names below are part of what notes store. */
export const signed = (suffix: string): string => `${KeypointGlobals.signClass}-${suffix}`

/** Finds elements by the ends of their class names. */
export const selectorOf = (...suffixes: string[]): string => suffixes.map((suffix) => `.${signed(suffix)}`).join(', ')

export function part(tag: string, suffixes: string, ...content: (Node | string)[]): HTMLElement {
  const element = document.createElement(tag)
  element.classList.add(...suffixes.split(' ').map(signed))
  element.append(...content)
  return element
}

/** The parts of a task's block. */
export const KeypointTemplates = {
  /** Waiting scenes and empty texts look the same; there is only one in the page. */
  removeEmptySence(): void {
    document.querySelector(selectorOf('empty-sence'))?.remove()
  },

  createEmptySence(minutes: number, name = ''): HTMLElement {
    const text = part('span', 'minutes-to-generate')
    const wait = keypointText('minutesToGenerate').replace('{time}', String(minutes))
    setHtml(text, cleanHtml((name ? '' : keypointText('recognizeScene')) + wait))
    return part('div', 'empty-sence', text, part('span', 'btn-rightnow', keypointText('immediatelyGenerate')))
  },

  createEmptyAiTxt(msg = ''): HTMLElement {
    const text = document.createElement('span')
    text.textContent = msg || keypointText('contentEmpty')
    return part('div', 'empty-sence', text)
  },

  createTaskHeader({ startDuration, name = '' }: KeypointTask): HTMLElement {
    const time = part('span', 'item-title-time', formatKeypointTime(startDuration))
    const title = part('div', 'item-title', time, part('span', 'item-title-text', `Mentra-${name}`))
    title.classList.add('active')
    return title
  },

  createTaskItemTitle: ({ name }: KeypointItem): HTMLElement => part('div', 'task-item', name),

  createCustomTask(item: KeypointItem): HTMLElement {
    const body = document.createElement('div')
    setHtml(body, KeypointTemplates.formatCustomTaskMdHtml(item, markdownToEditorHtml(item.content)))
    return part('div', 'item-content', KeypointTemplates.createTaskItemTitle(item), ...body.childNodes)
  },

  formatCustomTaskMdHtml: (item: KeypointItem, html: string): CleanHtml =>
    cleanHtml(html, item.name === LABELS ? { edit: KeypointTemplates.markHashParagraphs } : {}),

  markHashParagraphs: (element: ParentNode): void => {
    for (const paragraph of element.querySelectorAll('p'))
      if (paragraph.textContent.includes('#')) paragraph.classList.add(signed('hash-p'))
  },

  /** Throws when the item holds no JSON. */
  createRecommendTask(item: KeypointItem, startDuration: number): HTMLElement {
    const texts = (JSON.parse(item.content) as readonly unknown[] | null) ?? []
    const entries = texts.map((text) => {
      const arrow = document.createElement('span')
      arrow.textContent = '→'
      const entry = part('div', 'recommend-task-item', String(text), arrow)
      entry.setAttribute('name', String(startDuration))
      return entry
    })
    return part('div', 'recommend-task item-content', KeypointTemplates.createTaskItemTitle(item), ...entries)
  },

  createAiWarn: (): HTMLElement =>
    part('div', 'ai-warn', part('span', 'ai-warn-text', keypointText('contentGeneratedByAI'))),

  createBackToLatestBtn: (): HTMLElement => part('button', 'back-latest-btn', keypointText('backToLatestKeypoint')),
}
