import type { NoteEditor } from '../types.ts'
import { filler } from '../model/list_blocks.ts'

const LIST_MARK = 'order-list'
const EMPHASIS = 'strong,em,i,u,s,strike'

/** What Enter knows about the place where it was pressed. */
export interface BreakContext {
  readonly editor: NoteEditor
  /** The node at the caret. */
  readonly container: Node
  readonly block: Element
  readonly root: Element
}

/**
 * An empty block to go on writing in: like the current one, with its colours, but without emphasis. With a name it
 * is a plain element of that name.
 */
export function makeEnterBlock({ editor, container, block, root }: BreakContext, name?: string): HTMLElement {
  const { dom, schema } = editor
  const isNamed = name !== undefined || block.tagName === 'TABLE' || block.tagName === 'HR'
  const created = (isNamed ? dom.create(name ?? rootBlockName(editor)) : block.cloneNode(false)) as HTMLElement
  created.removeAttribute('data-id')
  if (created.id) created.id = ''
  let caret = created
  if (!editor.options.get('keep_styles')) {
    created.removeAttribute('style')
    created.removeAttribute('data-mce-style')
  } else if (!created.classList.contains(LIST_MARK)) {
    const inline = schema.getTextInlineElements()
    for (let node: Node | null = container; node && node !== root; node = node.parentNode) {
      if (!inline[node.nodeName] || isWorkingElement(node as Element) || node.nodeName === 'SAMP') continue
      const copy = node.cloneNode(false) as HTMLElement
      copy.removeAttribute('id')
      if (created.firstChild) copy.append(created.firstChild)
      else caret = copy
      created.append(copy)
    }
  }
  if (block.tagName === 'LI' && created.tagName === 'LI') created.setAttribute('data-mce-enter-created', 'true')
  applyRootAttributes(editor, created)
  if (created.tagName === 'P' && (created.style.width || created.style.height))
    for (const attribute of created.getAttributeNames()) created.removeAttribute(attribute)
  if (caret.classList.contains(LIST_MARK)) return created
  dropEmphasis(created)
  if (!created.contains(caret)) caret = (created.firstElementChild as HTMLElement | null) ?? created
  caret.replaceChildren(filler(created.ownerDocument))
  return created
}

export function rootBlockName(editor: NoteEditor): string {
  return editor.options.get('forced_root_block') || 'p'
}

export function applyRootAttributes(editor: NoteEditor, block: Element): void {
  const attributes: Record<string, string> = editor.options.get('forced_root_block_attrs') ?? {}
  if (block.tagName.toLowerCase() === rootBlockName(editor)) editor.dom.setAttribs(block, attributes)
}

function isWorkingElement(element: Element) {
  return /^(?:bookmark|format-caret)$/.test(element.getAttribute('data-mce-type') ?? '')
}

function dropEmphasis(block: Element) {
  for (const element of block.querySelectorAll(EMPHASIS)) element.replaceWith(...element.childNodes)
  for (const element of [block, ...block.querySelectorAll('*')] as HTMLElement[]) {
    if (!/underline|line-through/.test(element.style.textDecorationLine)) continue
    element.style.removeProperty('text-decoration')
    const style = element.style.cssText
    if (style) element.setAttribute('data-mce-style', style)
    else for (const name of ['style', 'data-mce-style']) element.removeAttribute(name)
  }
  for (const span of block.querySelectorAll('span:not([style],[data-mce-type],[class])'))
    span.replaceWith(...span.childNodes)
}
