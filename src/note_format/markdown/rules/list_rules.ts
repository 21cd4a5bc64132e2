import { BLOCK_TYPE, STORED_CLASS } from '../../../base/stored_html.ts'
import type { DomElement } from '../../dom.ts'
import type { MarkdownConverterOptions } from '../options.ts'
import type { ListToken, MarkdownBlockRule, ParsedBlock, Written } from '../tokens.ts'
import { MarkdownBlockType } from '../tokens.ts'
import { MAX_DEPTH, writeItem } from './written_lists.ts'

const BULLET = /^(\s*)[-*]\s+([^]*)$/
const DASH_BULLET = /^(\s*)-\s+([^]*)$/
const NUMBERED = /^(\s*)(\d+)\.\s+([^]*)$/
const TASK = /^(\s*)-\s?\[([xX\s])\]\s+([^]*)$/
const OLDER_TASK = /^(\s*)\[(-?)\]\s+([^]*)$/
const NO_MARKER = 'style="list-style-type: none"'

export class BulletListRule implements MarkdownBlockRule<ListToken> {
  parse(lines: readonly string[], index: number, isFusion = false): ParsedBlock<ListToken> | undefined {
    const found = (isFusion ? DASH_BULLET : BULLET).exec(lines[index] ?? '')
    if (!found) return undefined
    const [, blanks = '', text = ''] = found
    return { token: { type: MarkdownBlockType.BulletList, text, level: levelOf(blanks) }, index }
  }

  render({ text, level, startLine = 0 }: ListToken): string {
    const wrapper = `<ul data-mce-type="${BLOCK_TYPE.BULLET}" data-data="t" data-start-line="${startLine}"><li ${NO_MARKER}>`
    const list = `<ul data-mce-type="${BLOCK_TYPE.BULLET}" data-start-line="${startLine}"><li>${text}</li></ul>`
    return nest(level, wrapper, list, '</li></ul>')
  }

  serialize(element: DomElement, text: string): Written | undefined {
    const isBullet = element.tagName === 'LI' && element.parentElement?.tagName === 'UL'
    return isBullet && !element.classList.contains(STORED_CLASS.TASK_ITEM) ? writeItem(element, '- ', text) : undefined
  }
}

export class NumberedListRule implements MarkdownBlockRule<ListToken> {
  private readonly manualStart: boolean
  /** The item of each list that was counted last: a list is written from its first item on. */
  private readonly counted = new WeakMap<DomElement, { item: DomElement; position: number }>()

  constructor(options: MarkdownConverterOptions = {}) {
    this.manualStart = options.isRichEditor === true
  }

  parse(lines: readonly string[], index: number): ParsedBlock<ListToken> | undefined {
    const found = NUMBERED.exec(lines[index] ?? '')
    if (!found) return undefined
    const [, blanks = '', digits = '', text = ''] = found
    const number = Number(digits)
    // a longer number could not be written back as it was
    if (!Number.isSafeInteger(number)) return undefined
    return { token: { type: MarkdownBlockType.NumberedList, text, level: levelOf(blanks), number }, index }
  }

  render({ text, level, number = 1, startLine = 0 }: ListToken): string {
    const mark = `data-mce-type="${BLOCK_TYPE.ORDERED}" data-start-line="${startLine}"`
    const manual = this.manualStart ? `data-custom-start="${number}" class="${STORED_CLASS.MANUAL_START}" ` : ''
    const list = `<ol start="${number}" ${manual}${mark}><li>${text}</li></ol>`
    return nest(level, `<ol ${mark}><li ${NO_MARKER}>`, list, '</li></ol>')
  }

  serialize(element: DomElement, text: string): Written | undefined {
    const list = element.parentElement
    if (element.tagName !== 'LI' || list?.tagName !== 'OL') return undefined
    const start = Number.parseInt(list.getAttribute('start') ?? '', 10) || 1
    return writeItem(element, `${start + this.positionOf(element, list)}. `, text)
  }

  private positionOf(item: DomElement, list: DomElement): number {
    const known = this.counted.get(list)
    let position = 0
    for (let node = item.previousElementSibling; node; node = node.previousElementSibling) {
      if (node.tagName === 'LI') position++
      if (node !== known?.item) continue
      position += known.position
      break
    }
    this.counted.set(list, { item, position })
    return position
  }
}

export class TaskListRule implements MarkdownBlockRule<ListToken> {
  parse(lines: readonly string[], index: number): ParsedBlock<ListToken> | undefined {
    const line = lines[index] ?? ''
    const found = TASK.exec(line) ?? this.parseOlderForm(line)
    if (!found) return undefined
    const [, blanks = '', mark = '', text = ''] = found
    const token = { type: MarkdownBlockType.TodoList, text, level: levelOf(blanks), modalType: mark.trim() ? 1 : 0 }
    return { token, index }
  }

  render({ text, level, modalType, startLine = 0 }: ListToken): string {
    const list =
      `<ul class="${STORED_CLASS.TASK_LIST}" style="list-style-type: none;" data-mce-type="${BLOCK_TYPE.TASK}"` +
      ` data-start-line="${startLine}">`
    const state = modalType === 1 ? ` ${STORED_CLASS.DONE}` : ''
    const item = `${list}<li class="${STORED_CLASS.TASK_ITEM}${state}">${text}</li></ul>`
    return nest(level, `${list}<li ${NO_MARKER}>`, item, '</li></ul>')
  }

  serialize(element: DomElement, text: string): Written | undefined {
    const isTask = element.classList.contains(STORED_CLASS.TASK_ITEM) && element.parentElement?.tagName === 'UL'
    if (!isTask) return undefined
    return writeItem(element, element.classList.contains(STORED_CLASS.DONE) ? '-[x] ' : '-[ ] ', text)
  }

  protected parseOlderForm(line: string): RegExpExecArray | null {
    return OLDER_TASK.exec(line)
  }
}

function levelOf(blanks: string): number {
  return Math.floor(blanks.length / 2)
}

function nest(level: number, open: string, list: string, close: string): string {
  const depth = Math.min(level, MAX_DEPTH)
  return open.repeat(depth) + list + close.repeat(depth)
}
