import type { ChapterRenderer } from '../chapter_renderer.ts'

/** A panel over the book. A click beside it or Escape closes it; its contents are built when it is first shown. */
export abstract class Overlay {
  protected readonly renderer: ChapterRenderer
  protected readonly overlay: HTMLElement
  private isBuilt = false

  constructor(renderer: ChapterRenderer, className: string) {
    this.renderer = renderer
    this.overlay = document.createElement('div')
    this.overlay.className = `reading-overlay ${className}`
    this.overlay.hidden = true
    this.overlay.addEventListener('click', (event) => {
      event.stopPropagation()
      if (event.target === this.overlay) this.hide()
    })
    this.overlay.tabIndex = -1
    this.overlay.addEventListener('keydown', ({ key, target }) => {
      // in an open list of choices, Escape closes that list alone
      if (key === 'Escape' && !(target instanceof HTMLOptionElement)) this.hide()
    })
    renderer.container?.append(this.overlay)
  }

  protected abstract build(): void

  /** Hears whenever the panel appears or goes. */
  onToggle: ((isShown: boolean) => void) | undefined

  show(): void {
    if (!this.isBuilt) this.build()
    this.isBuilt = true
    this.overlay.hidden = false
    this.overlay.focus({ preventScroll: true })
    this.onToggle?.(true)
    this.setScrolling('hidden')
  }

  hide(): void {
    this.overlay.hidden = true
    this.onToggle?.(false)
    this.setScrolling(this.renderer.isScroll ? 'auto' : 'hidden')
  }

  toggle(): void {
    if (this.overlay.hidden) this.show()
    else this.hide()
  }

  private setScrolling(overflow: string): void {
    if (this.renderer.root) this.renderer.root.style.overflow = overflow
  }
}

export function made<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  className: string,
  ...content: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag)
  element.className = className
  element.append(...content)
  return element
}
