/**
 * Scripts that the automation bridge runs in pages, as text. Each function crosses over alone, so it uses nothing from
 * outside its own body but its arguments, the first of which are the element rules, and the page's globals.
 */
import { clearElement, findClickPoint } from './act_on_element.ts'
import { elementRules } from './element_rules.ts'
import { inspectElements, listElements } from './read_elements.ts'
import { readHtml, readText } from './read_page.ts'

export const ELEMENT_RULES = String(elementRules)
export const READ_TEXT = String(readText)
export const READ_HTML = String(readHtml)
export const LIST_ELEMENTS = String(listElements)
export const INSPECT_ELEMENTS = String(inspectElements)
export const FIND_CLICK_POINT = String(findClickPoint)
export const CLEAR_ELEMENT = String(clearElement)
