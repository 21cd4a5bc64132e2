import type { DeviceSizeTable } from './size_tables.ts'

export type CssVariables = Readonly<Record<string, string>>

const LIST_LEADING_BASE_PX = 54
const TASK_LEADING_BASE_PX = 60
const LIST_INDENT_STEP_PX = 80
const LIST_NESTED_CONTENT_OFFSET_PX = 0
const MIN_RENDERED_FONT_PX = 12

/** What the text of a page is set by, in the page itself and in the editor's frame. */
function textVariables(sizes: DeviceSizeTable): CssVariables {
  const listLength = (length: number) => `${(sizes.px80 * length) / LIST_INDENT_STEP_PX}px`
  return {
    '--line-height': `${Math.trunc(sizes.px42)}px`,
    '--line-height-body-adjust': '-0.2px',
    '--line-height-h1': `${sizes.px48}px`,
    '--line-height-h2': `${sizes.px43}px`,
    '--line-height-h3': `${sizes.px42}px`,
    '--line-height-hr': `${sizes.px48}px`,
    '--hr-bottom-trim': `${sizes.px6}px`,
    '--font-family': 'NotoSansCJKsc, Microsoft YaHei, PingFang SC, PingFang SC-400',
    '--list-leading-base': listLength(LIST_LEADING_BASE_PX),
    '--list-indent-step': `${sizes.px80}px`,
    '--list-nested-content-offset': listLength(LIST_NESTED_CONTENT_OFFSET_PX),
    '--task-leading-base': listLength(TASK_LEADING_BASE_PX),
  }
}

export const containerVariables = (sizes: DeviceSizeTable): CssVariables => ({
  ...textVariables(sizes),
  '--font-size': `${sizes.px36}px`,
  '--padding-top': `${sizes.px120y}px`,
  '--row-line-height': `${sizes.px110y}px`,
  '--margin-block-bottom': `${sizes.px42}px`,
})

export const editorVariables = (sizes: DeviceSizeTable): CssVariables => ({
  ...textVariables(sizes),
  '--custom-font-size': `${sizes.px36}px`,
  '--custom-line-height': `${sizes.px42}px`,
  '--common-row-margin-top': '0',
  '--common-row-margin-bottom': '0',
})

export function setVariables(element: HTMLElement, variables: CssVariables): void {
  for (const [name, value] of Object.entries(variables)) if (value) element.style.setProperty(name, value)
}

export const TxtContainerScaler = {
  /** Browsers enlarge zoomed text below 12 px, so it is zoomed only down to that and a transform does the rest. */
  calcTxtContainer(container: HTMLElement, element: HTMLElement, scale: number): void {
    const size = Number.parseFloat(container.style.getPropertyValue('--font-size')) * scale
    if (!(size < MIN_RENDERED_FONT_PX)) return
    element.style.zoom = String(MIN_RENDERED_FONT_PX / size)
    element.style.transform = `scale(${size / MIN_RENDERED_FONT_PX})`
  },
}
