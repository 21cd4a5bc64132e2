/** Runs the bridge's scripts in pages, and trusts none of their answers. */
import { ELEMENT_RULES } from '#selftest_in_page'
import {
  type SelftestBox,
  type SelftestElementQuery,
  type SelftestElementRecord,
  type SelftestInspectedElement,
  type SelftestMatchedElement,
  type SelftestStyle,
  type SelftestTextSnapshot,
  SELFTEST_STYLES,
} from '../../base/selftest.ts'
import { fieldsOf } from '../../base/is_record.ts'
import { listOf } from '../../base/read_values.ts'
import type { ShellWindow } from '../shell/window.ts'
import {
  MAX_FIELD_VALUE_LENGTH,
  MAX_ITEM_COUNT,
  MAX_VISIBLE_TEXT_LENGTH,
  normalizeFiniteNumber,
  normalizeIndex,
  normalizeInputText,
  type Params,
  truncate,
} from './values.ts'

/** A failure of the script is the page's own message; null, when it found nothing, reads as undefined. */
export async function runInPage(window: ShellWindow, script: string, request?: unknown): Promise<Params | undefined> {
  const answer = fieldsOf(
    await window.evaluate(`(() => {
      try {
        return { result: (${script})((${ELEMENT_RULES})(), ${JSON.stringify(request)}) }
      } catch (error) {
        return { failure: error instanceof Error ? error.message : String(error) }
      }
    })()`),
  )
  if (answer.failure !== undefined) throw new Error(normalizeInputText(answer.failure))
  return answer.result ? fieldsOf(answer.result) : undefined
}

export function normalizeElementQuery(params: Params): SelftestElementQuery {
  const query = {
    selector: truncate(params.selector, 500),
    text: truncate(params.text, MAX_FIELD_VALUE_LENGTH),
    role: truncate(params.role, 80),
    placeholder: truncate(params.placeholder, MAX_FIELD_VALUE_LENGTH),
    exact: params.exact === true,
    index: normalizeIndex(params.index),
  }
  if (query.selector || query.text || query.role || query.placeholder) return query
  throw new Error('selftest element query requires --selector, --text, --role, or --placeholder')
}

/** Reads texts of a page's record, each with the limit of its field. */
const readerOf = (value: unknown) => {
  const source = fieldsOf(value)
  return {
    source,
    text: (name: string, limit = MAX_FIELD_VALUE_LENGTH) => truncate(source[name], limit),
    number: (name: string) => normalizeFiniteNumber(source[name], 0),
  }
}

export function pageOf(value: unknown): { pageTitle: string; pageUrl: string } {
  const { text } = readerOf(value)
  return { pageTitle: text('pageTitle'), pageUrl: text('pageUrl', MAX_VISIBLE_TEXT_LENGTH) }
}

export function textSnapshotOf(value: unknown): SelftestTextSnapshot {
  const { source, text } = readerOf(value)
  const list = (name: string) => listOf(source[name]).slice(0, MAX_ITEM_COUNT)
  const labels = (name: string) => list(name).map((label) => truncate(label, MAX_FIELD_VALUE_LENGTH))
  return {
    ...pageOf(value),
    language: text('language', 32),
    selectionText: text('selectionText'),
    visibleText: text('visibleText', MAX_VISIBLE_TEXT_LENGTH),
    headings: labels('headings').filter(Boolean),
    buttons: labels('buttons').filter(Boolean),
    inputs: list('inputs').map((input) => {
      const field = readerOf(input).text
      return {
        tag: field('tag', 32),
        type: field('type', 32),
        placeholder: field('placeholder'),
        value: field('value'),
        ariaLabel: field('ariaLabel'),
      }
    }),
  }
}

export function matchedElementOf(value: unknown): SelftestMatchedElement {
  const { source, text } = readerOf(value)
  return {
    tag: text('tag', 32),
    text: text('text'),
    role: text('role', 80),
    ariaLabel: text('ariaLabel'),
    placeholder: text('placeholder'),
    selector: text('selector', 500),
    rect: boxOf(source.rect),
  }
}

export function inspectedElementOf(value: unknown): SelftestInspectedElement {
  const styles = readerOf(fieldsOf(value).styles)
  const shown = Object.fromEntries(SELFTEST_STYLES.map((name) => [name, styles.text(name, 80)]))
  return { ...matchedElementOf(value), styles: shown as Record<SelftestStyle, string> }
}

export function elementRecordOf(value: unknown, index: number): SelftestElementRecord {
  const { source, text } = readerOf(value)
  const center = readerOf(source.center)
  const attributes = Object.entries(fieldsOf(source.attributes))
  return {
    index,
    ...matchedElementOf(value),
    center: { x: center.number('x'), y: center.number('y') },
    id: text('id', 120),
    className: text('className', 500),
    type: text('type', 80),
    title: text('title'),
    name: text('name', 120),
    value: text('value'),
    disabled: source.disabled === true,
    visible: source.visible === true,
    clickable: source.clickable === true,
    editable: source.editable === true,
    attributes: Object.fromEntries(attributes.map(([name, one]) => [truncate(name, 80), truncate(one, 500)])),
  }
}

function boxOf(value: unknown): SelftestBox {
  const { number } = readerOf(value)
  return { x: number('x'), y: number('y'), width: number('width'), height: number('height') }
}
