import { markdownToEditorHtml } from '../../../src/note_format/page_text/page_text_converter.ts'

/** One stretch of a recording: when it begins in seconds, its scene, and its key points as a title with Markdown. */
export type Stretch = readonly [number, string, Readonly<Record<string, string>>]

/** The key points that the notebook wrote while it recorded, with the blocks as it drew them. */
export function keyPointsFile(stretches: readonly Stretch[]): string {
  const tasks = stretches.map(([startDuration, name, items]) => ({
    startDuration,
    name,
    status: 1,
    code: 0,
    msg: '',
    children: Object.entries(items).map(([title, content]) => ({ type: 0, name: title, content })),
  }))
  const content = tasks.map(({ startDuration, name, children }, i) => {
    const time = new Date(startDuration * 1000).toISOString().slice(11, 19)
    const title = element('span', 'item-title-time', time) + element('span', 'item-title-text', `Mentra-${name}`)
    const items = children.map((item) =>
      element('div', 'item-content', element('div', 'task-item', item.name) + markdownToEditorHtml(item.content)),
    )
    const isLast = i === tasks.length - 1
    return element('div', 'item-container', element('div', 'item-title', title, isLast && 'active') + items.join(''))
  })
  return JSON.stringify({ content: content.join(''), tasks })
}

const element = (tag: string, suffix: string, content: string, more: string | false = false) =>
  `<${tag} class="ai_realtime_keypoint-${suffix}${more ? ` ${more}` : ''}">${content}</${tag}>`
