import { commonLengths, renderInlineDiff } from './inline_diff.ts'
import { attributeKey, type Attributes, type Comparison, type SafeNode, writeElement } from './safe_tree.ts'

const MAX_BLOCK_PAIRS = 1_000_000
const KEY_TEXT_LENGTH = 80
const RESTYLED = '与上一版样式更新'

type Nodes = readonly SafeNode[]

/** The selected version's blocks, marked where they differ from the baseline's. */
export async function renderDocumentDiff(baseline: Nodes, selected: Nodes, comparison: Comparison): Promise<string> {
  const [before, after] = [baseline.filter(isVisible), selected.filter(isVisible)]
  if (before.length * after.length <= MAX_BLOCK_PAIRS) return renderBlocks(before, after, comparison)
  // Too many to compare each with each: only the stretch between the first and the last change is.
  const shorter = Math.min(before.length, after.length)
  let [head, tail] = [0, 0]
  while (head < shorter && before[head]?.signature === after[head]?.signature) head += 1
  while (head + tail < shorter && before.at(-1 - tail)?.signature === after.at(-1 - tail)?.signature) tail += 1
  const middle = (nodes: Nodes) => nodes.slice(head, nodes.length - tail)
  const changes = await renderBlocks(middle(before), middle(after), comparison)
  return written(after.slice(0, head)) + changes + written(after.slice(after.length - tail))
}

async function renderBlocks(before: Nodes, after: Nodes, comparison: Comparison): Promise<string> {
  if (before.length * after.length > MAX_BLOCK_PAIRS) return removed(before) + added(after)
  const keysOf = (nodes: Nodes) => nodes.map((node) => comparison.numberOf(blockKey(node)))
  const [oldKeys, newKeys] = [keysOf(before), keysOf(after)]
  const common = commonLengths(oldKeys, newKeys)
  let [html, i, j] = ['', 0, 0]
  while (i < before.length || j < after.length) {
    const [old, now] = [before[i], after[j]]
    if (old && now && (oldKeys[i] === newKeys[j] || common(i + 1, j) === common(i, j + 1))) {
      html += old.signature === now.signature ? now.html : await renderBlockDiff(old, now, comparison)
      i += 1
      j += 1
    } else if (now && (!old || common(i, j + 1) >= common(i + 1, j))) html += added(after.slice(j, ++j))
    else html += removed(before.slice(i, ++i))
    await comparison.pause()
  }
  return html
}

/** By this key a block is found in the other version, although it may have changed. */
function blockKey(node: SafeNode): string {
  if (!node.tag) return '#text'
  const attributes = isList(node) ? '' : attributeKey(node.attributes, 'data-mce-type')
  const childTags = node.children.flatMap(({ tag }) => tag || [])
  const text = node.text.replace(/\s+/g, ' ').trim().replace(/\d+/g, '#').slice(0, KEY_TEXT_LENGTH)
  return `${node.tag}[${attributes}]<${childTags.join()}>(${text})`
}

async function renderBlockDiff(old: SafeNode, now: SafeNode, comparison: Comparison): Promise<string> {
  if (isList(now) && old.tag === now.tag) return renderListDiff(old, now, comparison)
  const isWhole = (node: SafeNode) => isList(node) || node.hasImage || node.tag === 'hr'
  if (isWhole(old) || isWhole(now)) return removed([old]) + added([now])
  if (old.text === now.text) return writeElement('div', { class: 'history-style', 'aria-label': RESTYLED }, now.html)
  // bare text cannot stand in a table
  const tag = ['', 'table', 'br'].includes(now.tag) ? 'div' : now.tag
  return writeElement(tag, { class: 'history-inline-diff' }, renderInlineDiff(old.text, now.text))
}

async function renderListDiff(old: SafeNode, now: SafeNode, comparison: Comparison): Promise<string> {
  const [before, after] = [itemsOf(old), itemsOf(now)]
  const restyled = (content: string) => marked(now, 'history-style history-list--style-changed', content)
  if ((before.some(hasList) || after.some(hasList)) && listStructureSignature(old) === listStructureSignature(now))
    return restyled(written(now.children))
  let items = ''
  for (let place = 0; place < Math.max(before.length, after.length); place++) {
    items += renderItemDiff(before[place], after[place])
    await comparison.pause()
  }
  const isRestyled = attributeKey(old.attributes) !== attributeKey(now.attributes)
  return isRestyled ? restyled(items) : writeElement(now.tag, now.attributes, items)
}

function renderItemDiff(old: SafeNode | undefined, now: SafeNode | undefined): string {
  if (!now) return old ? marked(old, 'history-list-item--deleted') : ''
  if (old?.signature === now.signature) return now.html
  if (!old || hasList(old) || hasList(now)) return marked(now, 'history-list-item--added')
  if (old.text === now.text) return marked(now, 'history-style')
  return marked(now, 'history-inline-diff', renderInlineDiff(old.text, now.text))
}

/** Equal for lists with the same rows in the same order, however they are indented. */
function listStructureSignature(list: SafeNode): string {
  const rows: string[] = []
  const addRow = (run: Nodes) => {
    const visible = run.slice(run.findIndex(isVisible), run.findLastIndex(isVisible) + 1)
    if (visible.length) rows.push(visible.map(({ signature }) => signature).join())
  }
  const walkItem = ({ children }: SafeNode) => {
    let start = 0
    for (const [place, child] of children.entries()) {
      if (!isList(child)) continue
      addRow(children.slice(start, place))
      walk(child)
      start = place + 1
    }
    addRow(children.slice(start))
    if (!children.some(isVisible)) rows.push('')
  }
  const walk = ({ children }: SafeNode): void => {
    for (const child of children) {
      if (child.tag === 'li') walkItem(child)
      else addRow([child])
    }
  }
  walk(list)
  return rows.join(';')
}

function marked(node: SafeNode, classes: string, content = written(node.children)): string {
  const label: Attributes = classes.startsWith('history-style') ? { 'aria-label': RESTYLED } : {}
  const attributes = { ...node.attributes, ...label, class: `${node.attributes['class'] ?? ''} ${classes}`.trim() }
  return writeElement(node.tag, attributes, content)
}

const isVisible = ({ tag, text }: SafeNode): boolean => tag !== '' || text.trim() !== ''
const isList = ({ tag }: SafeNode): boolean => tag === 'ol' || tag === 'ul'
const hasList = ({ children }: SafeNode): boolean => children.some(isList)
const itemsOf = ({ children }: SafeNode): Nodes => children.filter(({ tag }) => tag === 'li')

export const written = (nodes: Nodes): string => nodes.reduce((html, node) => html + node.html, '')
const added = (nodes: Nodes) => `<ins class="history-block history-block--added">${written(nodes)}</ins>`
const removed = (nodes: Nodes) => `<del class="history-block history-block--deleted">${written(nodes)}</del>`
