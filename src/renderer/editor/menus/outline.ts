/*
 * Keeps a column of buttons, one for each `h1` to `h3` that has text, in step with the note and
 * marks the one being read. Editor events are gathered for `UPDATE_MS` and lead to `draw`, which
 * rebuilds the buttons only if levels or texts have changed and then calls `mark`. Scrolling goes
 * straight to `mark`, except at the height to which a click has led. `setupSideOutline` puts such
 * a column beside the text and hides it when too little room is left.
 */
import type { NoteEditor } from '../types.ts'

const GAP_PX = 24
const LEAST_PX = 72
const UPDATE_MS = 250

/** The note's headings in a column; the one that is being read stands out. */
export class Outline {
  readonly element: HTMLElement
  private readonly editor: NoteEditor
  private headings: HTMLElement[] = []
  private timer: ReturnType<typeof setTimeout> | undefined
  /** Where a click on an entry has led. That entry stays marked until somebody scrolls on. */
  private chosenY: number | undefined

  constructor(editor: NoteEditor, className: string) {
    this.editor = editor
    this.element = document.createElement('nav')
    this.element.className = `note-outline ${className}`
    this.element.ariaLabel = editor.translate('SiderbarOutline')
  }

  /** Follows the note from now on. */
  start(): void {
    const { editor } = this
    editor.on('SetContent input NewBlock Undo Redo ExecCommand', () => {
      // The first event starts the timer and later ones leave it running, so the column also
      // follows during steady typing instead of waiting for a pause.
      this.timer ??= setTimeout(() => {
        this.timer = undefined
        if (!editor.removed) this.draw()
      }, UPDATE_MS)
    })
    editor.getDoc().addEventListener(
      'scroll',
      () => {
        // The jump after a click sends a scroll event too. Marking by position could then pick
        // another heading, for instance near the end, where the chosen one cannot reach the top.
        if (editor.getWin().scrollY !== this.chosenY) this.mark()
      },
      { passive: true },
    )
    editor.on('remove', () => {
      clearTimeout(this.timer)
      this.element.remove()
    })
    this.draw()
  }

  private draw(): void {
    const headings = [...this.editor.getBody().querySelectorAll<HTMLElement>('h1,h2,h3')]
    this.headings = headings.filter((heading) => heading.textContent?.trim())
    // The highest rank present becomes level 0: in a note with only `h2` and `h3` they get 0 and
    // 1. Without headings this is Infinity, but then no entry uses it.
    const top = Math.min(...this.headings.map(levelOf))
    const texts = this.headings.map((heading) => `${levelOf(heading) - top} ${heading.textContent?.trim()}`)
    if (texts.join('\n') !== this.element.dataset['shown']) {
      this.element.dataset['shown'] = texts.join('\n')
      this.element.replaceChildren(...this.headings.map((heading, index) => this.entry(heading, index, top)))
    }
    this.element.classList.toggle('is-empty', !this.headings.length)
    this.mark()
  }

  private entry(heading: HTMLElement, index: number, top: number): HTMLElement {
    const button = document.createElement('button')
    button.type = 'button'
    const text = heading.textContent?.trim() ?? ''
    button.textContent = text
    button.title = text
    button.style.setProperty('--level', String(levelOf(heading) - top))
    button.addEventListener('mousedown', (event) => event.preventDefault())
    button.addEventListener('click', () => {
      // Looked up by index at the time of the click: `draw` may keep the buttons while the heading
      // elements behind them have been replaced.
      this.headings[index]?.scrollIntoView({ block: 'start' })
      this.chosenY = this.editor.getWin().scrollY
      this.mark(index)
    })
    return button
  }

  private mark(index = this.current()): void {
    for (const [at, button] of [...this.element.children].entries()) {
      const isCurrent = at === index
      // Entries already in the right state are passed over, so the column scrolls only when the
      // mark moves.
      if (isCurrent === button.hasAttribute('aria-current')) continue
      if (!isCurrent) button.removeAttribute('aria-current')
      else {
        button.setAttribute('aria-current', 'true')
        button.scrollIntoView({ block: 'nearest' })
      }
    }
  }

  /**
   * The last heading above the upper third of what is seen. Near both ends of the note the edge moves along, so that
   * every heading has its turn.
   */
  private current(): number {
    const { scrollY, innerHeight, document } = this.editor.getWin()
    const range = document.documentElement.scrollHeight - innerHeight
    // For a view of 600 and a range of 2400, the edge is 0 at the top, 200 at `scrollY` 1000 and
    // 600 at the end. With a range of only 300 the factor 2 stretches the way, so the edge still
    // starts at 600 - 300 * 2 = 0.
    const fromEnd = (range - scrollY) * Math.max(1, innerHeight / range)
    const edge = range > 0 ? Math.max(Math.min(scrollY, innerHeight / 3), innerHeight - fromEnd) : 0
    let low = 0
    let high = this.headings.length
    while (low < high) {
      const middle = (low + high) >> 1
      const place = this.headings[middle]?.getBoundingClientRect()
      // the end of a long text is drawn last, and has no height until then
      if (place?.height && place.top <= edge) low = middle + 1
      else high = middle
    }
    // `low` is the number of headings above the edge; when there are none, the first entry is
    // marked.
    return Math.max(0, low - 1)
  }
}

const levelOf = (heading: Element): number => Number(heading.tagName[1])

/** The outline beside the text, as long as there is room for it. */
export function setupSideOutline(editor: NoteEditor): { show(isShown: boolean): void; toggle(): void } {
  const outline = new Outline(editor, 'is-beside')
  let isShown = false
  const place = () => {
    if (editor.removed) return
    const container = editor.getContainer().getBoundingClientRect()
    const frame = editor.iframeElement?.getBoundingClientRect()
    const text = editor.getBody().getBoundingClientRect()
    // The body's box is measured inside the iframe, so the frame's offset is added. With frame and
    // container both at x 100, a text ending at 800 gives 824; a frame ending at 1100 then leaves
    // 1100 - 100 - 824 - 12 = 164 px of room.
    const left = (frame?.x ?? 0) - container.x + text.right + GAP_PX
    const room = (frame?.right ?? 0) - container.x - left - 12
    outline.element.hidden = !isShown || room < LEAST_PX
    outline.element.style.left = `${left}px`
    outline.element.style.maxWidth = `${room}px`
  }
  editor.on('init', () => {
    editor.getContainer().append(outline.element)
    outline.start()
    const observer = new ResizeObserver(place)
    observer.observe(editor.getContentAreaContainer())
    observer.observe(editor.getBody())
    editor.on('remove', () => observer.disconnect())
    place()
  })
  const show = (wanted: boolean) => {
    isShown = wanted
    // Before `init` only the wish is stored; the handler above then calls `place`, which reads it.
    if (editor.initialized) place()
  }
  return { show, toggle: () => show(!isShown) }
}
