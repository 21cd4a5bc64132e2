import { escapeHtmlEntities } from '../../../base/utils/string_utils.ts'
import { getNodeDisplayText, type MindMapNode } from './mind_map_node.ts'

const ABSTRACT_LENGTH = 80

export const getTitle = ({ data }: MindMapNode): string => String(data.text || data._oldText || '')

/** Descending stops at 80 characters, but a list of siblings that has begun is finished. */
export function getAbstract(root: MindMapNode): string {
  let abstract = '●'
  const visit = (node: MindMapNode): void => {
    abstract += `${getTitle(node)} `
    if (abstract.length < ABSTRACT_LENGTH) node.children?.forEach(visit)
  }
  visit(root)
  return abstract
}

export function buildWordOutlineHtml(root: MindMapNode): string {
  return `<h3 style="display:inline-block">${textHtml(root)}</h3>${listHtml(root)}`
}

const textHtml = (node: MindMapNode) => escapeHtmlEntities(getNodeDisplayText(node.data))

function listHtml({ children }: MindMapNode): string {
  if (!children?.length) return ''
  const items = children.map((child) => `<li style="line-height: 2.2"><b>${textHtml(child)}</b>${listHtml(child)}</li>`)
  return `<ul data-mce-type="unorderList">${items.join('')}</ul>`
}
