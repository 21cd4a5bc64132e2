import { createNodeRecord, getNodeDisplayText, type MindMapNode } from '../data/mind_map_node.ts'
import { limitChange } from '../data/text_limit.ts'
import { isShowImage } from '../engine/node_content.ts'
import { NO_IMAGE } from '../engine/text_commit.ts'

/**
 * What the outline's keys do to the tree, in place. Each edit gives the place where the caret goes, or nothing when it
 * does not apply. The root is the title.
 */

export interface Caret {
  readonly uid: string
  readonly offset: number
}

/** A node with its place in the tree. */
export interface Item {
  readonly node: MindMapNode
  readonly parent: MindMapNode
  readonly grandparent: MindMapNode | undefined
  readonly index: number
}

const graphemes = new Intl.Segmenter()

/** All but the root, from top to bottom. */
export function listItems(root: MindMapNode): Item[] {
  const items: Item[] = []
  const visit = (parent: MindMapNode, grandparent?: MindMapNode) =>
    parent.children?.forEach((node, index) => {
      items.push({ node, parent, grandparent, index })
      visit(node, parent)
    })
  visit(root)
  return items
}

/** The items from one to the other that do not hang on another of them; each stands for its whole branch. */
export function branchesBetween(items: readonly Item[], oneUid: string, otherUid: string): Item[] {
  const ends = [oneUid, otherUid].map((uid) => items.findIndex(({ node }) => node.data.uid === uid))
  const covered = ends.includes(-1) ? [] : items.slice(Math.min(...ends), Math.max(...ends) + 1)
  const nodes = new Set(covered.map(({ node }) => node))
  return covered.filter(({ parent }) => !nodes.has(parent))
}

export function getNodeText({ data }: MindMapNode): string {
  return getNodeDisplayText(data) || (data._showType === undefined ? String(data._oldText ?? '') : '')
}

export const caretIn = (node: MindMapNode, offset = getNodeText(node).length): Caret => ({
  uid: node.data.uid ?? '',
  offset,
})

/** A new text takes the place of handwriting, as it does in the map. */
export function setNodeText(node: MindMapNode, text: string): void {
  const { data } = node
  if (text === getNodeText(node)) return
  if (isShowImage(data)) Object.assign(data, NO_IMAGE())
  if (data._showType === 0 || data._oldText) data._showType = 1
  data.text = text
}

export function replaceText(node: MindMapNode, from: number, to: number, inserted: string): Caret {
  const old = getNodeText(node)
  const { text, caret } = limitChange(old, old.slice(0, from) + inserted + old.slice(to), from + inserted.length)
  setNodeText(node, text)
  return caretIn(node, caret)
}

/** Enter: what follows the caret goes into a new item, and the children with it. */
export function splitItem({ node, parent, index }: Item, from: number, to: number): Caret {
  const text = getNodeText(node)
  if (to === 0 && text) {
    // The node stays the one with the text, and so keeps its handwriting.
    childrenOf(parent).splice(index, 0, createNodeRecord())
    return caretIn(node, 0)
  }
  const added = createNodeRecord({ text: text.slice(to) }, node.children?.splice(0))
  setNodeText(node, text.slice(0, from))
  childrenOf(parent).splice(index + 1, 0, added)
  return caretIn(added, 0)
}

export function deleteBackward(item: Item, offset: number): Caret | undefined {
  const { node, parent, index } = item
  const text = getNodeText(node)
  if (offset) return replaceText(node, graphemes.segment(text).containing(offset - 1)?.index ?? 0, offset, '')
  if (node.children?.length) return undefined
  if (!text) return deleteItems([item])
  const above = parent.children?.[index - 1]
  if (!above || above.children?.length) return undefined
  const caret = caretIn(above)
  setNodeText(above, getNodeText(above) + text)
  childrenOf(parent).splice(index, 1)
  return caret
}

/** Items are never joined forwards. */
export function deleteForward({ node }: Item, offset: number): Caret | undefined {
  const next = graphemes.segment(getNodeText(node)).containing(offset)
  return next && replaceText(node, offset, next.index + next.segment.length, '')
}

/** With their children. */
export function deleteItems(items: readonly Item[]): Caret | undefined {
  const caret = items[0] && caretAbove(items[0])
  for (const { parent, index } of items.toReversed()) childrenOf(parent).splice(index, 1)
  return caret
}

/** The children take the item's place. */
export function dissolveItem(item: Item): Caret {
  childrenOf(item.parent).splice(item.index, 1, ...(item.node.children ?? []))
  return caretAbove(item)
}

export function moveItemRight({ node, parent, index }: Item): boolean {
  const above = parent.children?.[index - 1]
  if (!above) return false
  childrenOf(parent).splice(index, 1)
  childrenOf(above).push(node)
  return true
}

/** An item without children adopts the siblings below it, up to the first one that has children. */
export function moveItemLeft({ node, parent, grandparent, index }: Item): boolean {
  if (!grandparent) return false
  const siblings = childrenOf(parent)
  siblings.splice(index, 1)
  if (!node.children?.length) {
    const last = siblings.findIndex((one, at) => at >= index && one.children?.length)
    node.children = siblings.splice(index, last < 0 ? Infinity : last - index + 1)
  }
  const uncles = childrenOf(grandparent)
  uncles.splice(uncles.indexOf(parent) + 1, 0, node)
  return true
}

export function moveItemBy({ node, parent, index }: Item, distance: 1 | -1): boolean {
  const siblings = childrenOf(parent)
  if (!siblings[index + distance]) return false
  siblings.splice(index, 1)
  siblings.splice(index + distance, 0, node)
  return true
}

/** In place of an empty item, before the children of one that has some, else after it. */
export function pasteItem({ node, parent, index }: Item, trees: readonly MindMapNode[]): Caret | undefined {
  if (node.children?.length) return insertTrees(node, 0, trees)
  const isEmpty = !getNodeText(node) && !node.data.image
  if (isEmpty && trees.length) childrenOf(parent).splice(index, 1)
  return insertTrees(parent, isEmpty ? index : index + 1, trees)
}

export function insertTrees(parent: MindMapNode, index: number, trees: readonly MindMapNode[]): Caret | undefined {
  childrenOf(parent).splice(index, 0, ...trees)
  const last = trees.at(-1)
  return last && caretIn(lastDescendant(last))
}

const childrenOf = (node: MindMapNode) => (node.children ??= [])

function caretAbove({ parent, index }: Item): Caret {
  const sibling = parent.children?.[index - 1]
  return caretIn(sibling ? lastDescendant(sibling) : parent)
}

function lastDescendant(node: MindMapNode): MindMapNode {
  const last = node.children?.at(-1)
  return last ? lastDescendant(last) : node
}
