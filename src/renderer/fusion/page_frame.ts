import { box } from './layers/layer_context.ts'
import type { RendererExtraConfig } from './types.ts'

export const SCROLL_FRAME_ID = 'fusion-scroll-container-wrapper'
export const STATUS_BAR_ID = 'fusion-statusbar-container'
const SIDEBAR_ID = 'fusion-sidebar-container'

export interface PageFrame {
  /** The host's element. */
  readonly wrapperContainer: HTMLElement
  readonly scrollContainerWrapper: HTMLElement
  /** As large as the scaled pages. */
  readonly scrollContainer: HTMLElement
  /** Holds the pages and is scaled. */
  readonly container: HTMLElement
  readonly sidebar: HTMLElement
  readonly statusBar: HTMLElement
}

/** Empties the host's element and builds in it what pages are shown in. */
export function buildFrame(selector: string, config: RendererExtraConfig): PageFrame {
  const wrapperContainer = document.querySelector<HTMLElement>(selector)
  if (!wrapperContainer) throw new Error(`The page has no element "${selector}" to draw the note in`)
  const isRtl = config.directionality === 'rtl'
  const named = (id: string, className = id) => Object.assign(box(className), { id })

  const container = named('fusion-page-container', 'page-container fusion-note-page-container')
  container.classList.toggle('editable', !config.readonly)
  container.classList.toggle('is-light', config.disableDarkMode)
  const scrollContainer = named('fusion-scroll-container')
  if (config.disableHandleWrite) scrollContainer.style.overflowY = 'hidden'
  const scrollContainerWrapper = named(SCROLL_FRAME_ID)
  scrollContainerWrapper.classList.toggle('rtl', isRtl)
  scrollContainerWrapper.classList.toggle('scrollbar', config.useCtrlWheelScale)
  scrollContainerWrapper.appendChild(scrollContainer).append(container)
  wrapperContainer.replaceChildren(scrollContainerWrapper)
  wrapperContainer.style.position = 'relative'

  const external = document.getElementById(config.sidebarContainerId?.trim().replace(/^#/, '') ?? '')
  const sidebar = external ?? wrapperContainer.appendChild(named(SIDEBAR_ID))
  const statusBar = wrapperContainer.appendChild(named(STATUS_BAR_ID))
  statusBar.classList.toggle('show', config.showStatusBar)
  for (const bar of isRtl ? [sidebar, statusBar] : []) {
    bar.dir = 'rtl'
    bar.classList.add('tox')
  }

  const top = config.style['--fusion-note-page-top'] || wrapperContainer.getBoundingClientRect().top
  document.documentElement.style.setProperty('--fusion-note-page-top', `${top}px`)
  document.body.classList.add(config.renderType)
  return { wrapperContainer, scrollContainerWrapper, scrollContainer, container, sidebar, statusBar }
}

const sidewaysScrollers = (frame: HTMLElement) => [document.documentElement, document.body, frame]

export const FusionScrollLock = {
  lockHovScroll(frame: HTMLElement): void {
    frame.style.setProperty('overflow-y', getComputedStyle(frame).overflowY || 'auto', 'important')
    for (const { style } of sidewaysScrollers(frame)) style.setProperty('overflow-x', 'hidden', 'important')
  },
  unlockHovScroll(frame: HTMLElement): void {
    frame.style.removeProperty('overflow-y')
    for (const { style } of sidewaysScrollers(frame)) style.removeProperty('overflow-x')
  },
}
