import type { Query } from './search_matches.ts'
import { TranscriptI18n, type TextKey } from './transcript_i18n.ts'
import './search_dialog.css'

export const MAX_KEYWORD_LENGTH = 20

type Action = 'type' | 'changeOptions' | 'close' | 'prev' | 'next' | 'replace' | 'replaceAll'

const ICONS = {
  close: 'M4.5 4.5l7 7M11.5 4.5l-7 7',
  up: 'M4 10l4-4 4 4',
  down: 'M4 6l4 4 4-4',
  gear: 'M8 2.2l5 2.9v5.8l-5 2.9-5-2.9V5.1zM6.2 8a1.8 1.8 0 1 0 3.6 0a1.8 1.8 0 1 0-3.6 0',
}

/** The floating find and replace box. It holds what the user typed and chose, and reports what was pressed. */
export class SearchDialog {
  private readonly findField = field('findInput', 'input-search', 'find_placeholder')
  private readonly replaceField = field('replaceInput', 'input-field-replace', 'replace_placeholder')
  private readonly counter = part('div', 'counter', 'matchCounter', '0 / 0')
  private readonly caseSensitive = choice('checkbox', 'caseSensitive')
  private readonly wholeWord = choice('checkbox', 'wholeWord')
  private readonly inContent = choice('radio', 'inContent')
  private readonly inSpeaker = choice('radio', 'inSpeaker')
  private readonly findTab = part('div', 'dialog-title find active', 'dialog-title-find', text('search'))
  private readonly replaceTab = part('div', 'dialog-title replace', 'dialog-title-replace', text('replace'))
  private readonly optionsButton = part('button', 'record-more-button', 'search-options-btn', icon('gear'))
  private readonly popup = part(
    'div',
    'search-options-popup',
    'search-options-popup',
    labelled(this.caseSensitive, 'option_case_sensitive'),
    labelled(this.wholeWord, 'option_whole_word'),
  )
  private readonly buttons = {
    replaceAll: part('button', 'record-button btn-primary', 'dialog-replace-all', text('replace_all')),
    replace: part('button', 'record-button', 'dialog-replace', text('replace_btn')),
    prev: part('button', 'record-button', 'dialog-prev', icon('up')),
    next: part('button', 'record-button', 'dialog-next', icon('down')),
  }
  private readonly closeButton = part('button', 'record-button dialog-close', 'dialog-close', icon('close'))
  private readonly overlay = part('div', 'replace-overlay', '')
  private readonly header = part('div', 'dialog-header', '', this.findTab, this.replaceTab, this.closeButton)
  private readonly root = part('div', 'record-editor-dialog no-drag', '', this.header, this.buildBody())
  private isEditable = true

  constructor(direction: string, signal: AbortSignal, actions: Readonly<Record<Action, () => void>>) {
    this.root.dir = direction
    this.root.hidden = this.popup.hidden = this.overlay.hidden = true
    this.inContent.checked = true
    this.buttons.prev.ariaLabel = text('prev')
    this.buttons.next.ariaLabel = text('next')
    this.showCount(0, 0)
    this.listen(actions, signal)
    dragBy(this.root, this.header)
    document.body.append(this.root)
    signal.addEventListener('abort', () => this.root.remove())
  }

  get isShown(): boolean {
    return !this.root.hidden
  }

  get keyword(): string {
    return this.findField.value
  }

  get replacement(): string {
    return this.replaceField.value
  }

  get options(): Omit<Query, 'keyword'> {
    return {
      isCaseSensitive: this.caseSensitive.checked,
      isWholeWord: this.wholeWord.checked,
      inSpeaker: this.inSpeaker.checked,
    }
  }

  show(options: { keyword: string | undefined; inSpeaker: boolean; isEditable: boolean }): void {
    const { keyword, inSpeaker } = options
    this.isEditable = options.isEditable
    this.root.hidden = false
    this.root.removeAttribute('style')
    this.findField.value = keyword ?? this.findField.value
    this.inContent.checked = !inSpeaker
    this.inSpeaker.checked = inSpeaker
    this.selectTab(inSpeaker || this.root.classList.contains('is-replace'))
    const first = inSpeaker ? this.replaceField : this.findField
    if (this.overlay.hidden) first.select()
  }

  hide(): void {
    this.root.hidden = true
  }

  showCount(position: number, count: number): void {
    this.counter.textContent = `${position} / ${count}`
    for (const button of Object.values(this.buttons)) button.classList.toggle('disabled', count === 0)
  }

  private selectTab(isReplace: boolean): void {
    this.root.classList.toggle('is-replace', isReplace)
    this.findTab.classList.toggle('active', !isReplace)
    this.replaceTab.classList.toggle('active', isReplace)
    this.overlay.hidden = !isReplace || this.isEditable
    if (!this.overlay.hidden && document.activeElement instanceof HTMLElement) document.activeElement.blur()
  }

  private showPopup(isShown: boolean): void {
    this.popup.hidden = !isShown
    this.optionsButton.classList.toggle('active', isShown || this.caseSensitive.checked || this.wholeWord.checked)
  }

  private listen(actions: Readonly<Record<Action, () => void>>, signal: AbortSignal): void {
    for (const name of ['replaceAll', 'replace', 'prev', 'next'] as const)
      this.buttons[name].addEventListener('click', actions[name])
    this.closeButton.addEventListener('click', actions.close)
    for (const type of ['input', 'compositionend'])
      this.findField.addEventListener(type, (event) => (event as InputEvent).isComposing || actions.type())
    for (const box of [this.caseSensitive, this.wholeWord, this.inContent, this.inSpeaker])
      box.addEventListener('change', actions.changeOptions)
    for (const tab of [this.findTab, this.replaceTab])
      tab.addEventListener('click', () => {
        this.selectTab(tab === this.replaceTab)
        actions.changeOptions()
      })
    this.root.addEventListener('keydown', ({ key, isComposing, shiftKey, target }) => {
      if (isComposing) return
      if (key === 'Escape') actions.close()
      else if (key === 'Enter' && target === this.findField) actions[shiftKey ? 'prev' : 'next']()
      else if (key === 'Enter' && target === this.replaceField) actions.replace()
    })
    this.optionsButton.addEventListener('click', (event) => {
      event.stopPropagation()
      this.showPopup(Boolean(this.popup.hidden))
    })
    const closePopup = (event: Event) => event.composedPath().includes(this.popup) || this.showPopup(false)
    document.addEventListener('click', closePopup, { signal })
  }

  private buildBody(): HTMLElement {
    const { replaceAll, replace, prev, next } = this.buttons
    const findRow = [
      part('div', 'label', 'find-label', text('find_label')),
      part('div', 'input-box', '', this.findField, this.counter),
      part('div', 'search-options', '', this.optionsButton, this.popup),
    ]
    const scopes = [labelled(this.inContent, 'scope_content'), labelled(this.inSpeaker, 'scope_speaker')]
    const replaceRow = [part('div', 'label', '', text('replace_with')), part('div', 'input-box', '', this.replaceField)]
    return part(
      'div',
      'dialog-body',
      '',
      part('div', 'input-row', '', ...findRow),
      part('form', 'options-group-left', 'optionsGroupCheckbox', ...scopes),
      part('div', 'input-row', 'input-row-replace', ...replaceRow),
      part('div', 'nav-buttons', 'optionsGroupReplaceBtns', replaceAll, replace),
      part('div', 'nav-buttons steps', '', prev, next),
      this.overlay,
    )
  }
}

const text = (key: TextKey): string => TranscriptI18n.getInstance().text(key)

function part(tag: string, className: string, id: string, ...children: (Node | string)[]): HTMLElement {
  const element = Object.assign(document.createElement(tag), { className }, id && { id })
  element.append(...children)
  return element
}

const field = (id: string, className: string, placeholder: TextKey): HTMLInputElement =>
  Object.assign(document.createElement('input'), {
    id,
    className: `input-field ${className}`,
    maxLength: MAX_KEYWORD_LENGTH,
    autocomplete: 'off',
    placeholder: text(placeholder),
  })

const choice = (type: 'checkbox' | 'radio', id: string): HTMLInputElement =>
  Object.assign(document.createElement('input'), { type, id, name: type === 'radio' ? 'search-scope' : id })

const labelled = (input: HTMLInputElement, key: TextKey) => part('label', 'checkbox-label', '', input, text(key))

function icon(name: keyof typeof ICONS): SVGElement {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  svg.setAttribute('viewBox', '0 0 16 16')
  svg.appendChild(document.createElementNS(svg.namespaceURI, 'path')).setAttribute('d', ICONS[name])
  return svg
}

function dragBy(dialog: HTMLElement, header: HTMLElement): void {
  dialog.addEventListener('pointerdown', (down) => {
    if (down.button !== 0 || (down.target !== dialog && down.target !== header)) return
    down.preventDefault()
    const { left, top, width } = dialog.getBoundingClientRect()
    const drag = new AbortController()
    const move = (event: PointerEvent) => {
      dialog.style.right = 'auto'
      dialog.style.left = `${Math.max(0, Math.min(left + event.clientX - down.clientX, innerWidth - width))}px`
      dialog.style.top = `${Math.max(0, top + event.clientY - down.clientY)}px`
    }
    dialog.setPointerCapture(down.pointerId)
    dialog.addEventListener('pointermove', move, drag)
    dialog.addEventListener('lostpointercapture', () => drag.abort(), drag)
  })
}
