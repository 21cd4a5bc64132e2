import type { ChapterRenderer } from '../chapter_renderer.ts'
import { glyph, glyphButton, type GlyphName } from '../glyph.ts'
import { toStyleValues } from '../style_values.ts'
import type { ReaderStyle, ReaderTheme } from '../types.ts'
import { made, Overlay } from './overlay.ts'
import type { Pagination } from './pagination.ts'

const MODES: readonly [title: string, icon: GlyphName, choice: 0 | 1 | 2, modes: readonly number[]][] = [
  ['单页模式', 'page-single', 1, [1, 4]],
  ['双页模式', 'page-double', 2, [2, 5]],
  ['滚动模式', 'page-scroll', 0, [0, 3]],
]
const THEMES: readonly [theme: ReaderTheme, label: string][] = [
  ['light', '白色'],
  ['paper', '纸色'],
  ['dark', '黑色'],
]
const FONT_SIZE = { id: 'fontsize', least: 12, most: 30, step: 1 }
const SPACE = { least: 0, most: 1, step: 0.1 }

/** Changes how the book looks, at once. Its host keeps what is chosen. */
export class SettingsSidebar extends Overlay {
  private readonly readerStyle: ReaderStyle
  private readonly pagination: Pagination
  private fontSize: string

  constructor(renderer: ChapterRenderer, pagination: Pagination) {
    super(renderer, 'chapter-renderer-sidebar')
    this.readerStyle = { ...renderer.options.readerStyle }
    this.fontSize = this.readerStyle.fontSize || '16'
    this.pagination = pagination
    renderer.on('showsidebar', () => this.show())
    renderer.on('hidesidebar', () => this.hide())
  }

  protected override build(): void {
    const { renderer, readerStyle } = this
    const rows = [
      ...(readerStyle.hideMode ? [] : [row('页面模式', 'sidebar-mode', this.modes())]),
      row('背景颜色', 'sidebar-bgcolor', this.themes()),
      row('字体', 'sidebar-fontfamily', this.fonts()),
      row('字号', 'sidebar-fontsize', this.fontSizes()),
      row('字间距', 'sidebar-fontspace', this.space('fontSpace')),
      row('段落间距', 'sidebar-paragraphspace', this.space('paragraphSpace')),
      row('页边距', 'sidebar-pagespace', this.margins()),
      ...(renderer.isScroll ? [] : this.switches()),
      made('div', 'reading-setting reset', this.reset()),
    ]
    this.overlay.append(made('aside', 'sidebar-container', made('h2', 'sidebar-title', '阅读设置'), ...rows))
  }

  private modes(): HTMLElement {
    const { pageMode = 0 } = this.readerStyle
    const choices = MODES.map(([title, icon, choice, modes]) => {
      const button = glyphButton(icon, title)
      button.replaceChildren(glyph(icon, 18))
      button.title = title
      return { button, isCurrent: modes.includes(pageMode), choose: () => this.renderer.emit('pageMode', choice) }
    })
    return made('div', 'reading-choice', ...oneOf(choices))
  }

  private themes(): HTMLElement {
    const { renderer } = this
    const apply = {
      light: () => renderer.themeLight(),
      paper: () => renderer.themePaper(),
      dark: () => renderer.themeDark(),
    }
    const current = THEMES.some(([theme]) => theme === this.readerStyle.theme) ? this.readerStyle.theme : 'light'
    const choices = THEMES.map(([theme, label]) => {
      const button = made('button', `is-${theme}`)
      button.type = 'button'
      button.ariaLabel = label
      const choose = () => {
        apply[theme]()
        renderer.emit('theme', theme)
      }
      return { button, isCurrent: theme === current, choose }
    })
    return made('div', 'swatches', ...oneOf(choices))
  }

  private fonts(): HTMLElement {
    const { renderer, readerStyle } = this
    const names = renderer.options.fontFamilys.map((name) => [name, name] as const)
    return selector('字体', names, readerStyle.fontFamily, (name) => {
      renderer.setFontFamily(name)
      renderer.resize()
      renderer.emit('fontFamily', name)
    })
  }

  private fontSizes(): HTMLElement {
    return stepper('字号', FONT_SIZE, this.fontSize, (value) => {
      this.fontSize = value
      this.renderer.setFontSize(`${value}px`)
      this.renderer.resize()
      this.renderer.emit('fontSize', value)
    })
  }

  private space(name: 'fontSpace' | 'paragraphSpace'): HTMLElement {
    const [label, id] = name === 'fontSpace' ? ['字间距', 'fontspace'] : ['段落间距', 'paragraphspace']
    return stepper(label, { ...SPACE, id }, this.readerStyle[name] || '0', (value) => {
      const converted = toStyleValues(this.fontSize, { [name]: value })[name] ?? ''
      if (name === 'fontSpace') this.renderer.setFontSpace(converted)
      else this.renderer.setParagraphSpace(converted)
      this.renderer.resize()
      this.renderer.emit(name, value)
    })
  }

  private margins(): HTMLElement {
    const names = [
      ['0', '窄'],
      ['1', '中'],
      ['2', '宽'],
    ] as const
    return selector('页边距', names, this.readerStyle.pageSpace, (value) => {
      this.renderer.setPageSpace(toStyleValues(this.fontSize, { pageSpace: value }).pageSpace ?? '')
      this.renderer.resize()
      this.renderer.emit('pageSpace', value)
    })
  }

  private switches(): HTMLElement[] {
    const { renderer, readerStyle, pagination } = this
    const buttons = toggle('翻页按钮', readerStyle.pagination === '1', (isOn) => {
      if (isOn) pagination.showPagination()
      else pagination.hidePagination()
      renderer.emit('pagination', isOn ? '1' : '0')
    })
    const footer = toggle('页脚', readerStyle.footer === '1', (isOn) => {
      if (isOn) pagination.showFooter()
      else pagination.hideFooter()
      renderer.emit('footer', isOn ? '1' : '0')
    })
    return [row('翻页按钮', 'switch-pagination', buttons), row('页脚', 'switch-footer', footer)]
  }

  private reset(): HTMLElement {
    const button = made('button', 'reading-link', '恢复默认')
    button.type = 'button'
    button.addEventListener('click', () => this.renderer.emit('reRenderer', ''))
    return button
  }
}

const row = (label: string, className: string, control: HTMLElement): HTMLElement =>
  made('div', `reading-setting ${className}`, made('span', '', label), control)

interface Choice {
  readonly button: HTMLElement
  readonly isCurrent: boolean
  readonly choose: () => void
}

function oneOf(choices: readonly Choice[]): HTMLElement[] {
  const mark = (chosen: HTMLElement | undefined) => {
    for (const { button } of choices) {
      button.classList.toggle('is-current', button === chosen)
      button.ariaPressed = String(button === chosen)
    }
  }
  mark(choices.find(({ isCurrent }) => isCurrent)?.button)
  for (const { button, choose } of choices)
    button.addEventListener('click', () => {
      mark(button)
      choose()
    })
  return choices.map(({ button }) => button)
}

function selector(
  label: string,
  options: readonly (readonly [value: string, text: string])[],
  current: string | undefined,
  onChange: (value: string) => void,
): HTMLElement {
  const select = made('select', 'reading-field')
  select.ariaLabel = label
  for (const [value, text] of options) select.add(new Option(text, value, false, value === current))
  select.addEventListener('change', () => onChange(select.value))
  return select
}

interface Steps {
  readonly id: string
  readonly least: number
  readonly most: number
  readonly step: number
}

function stepper(label: string, steps: Steps, value: string, onChange: (value: string) => void): HTMLElement {
  const { id, least, most, step } = steps
  const field = made('output', '', value)
  field.id = id
  const [less, more] = [glyphButton('minus', `减小${label}`), glyphButton('plus', `增大${label}`)]
  const showBounds = () => {
    less.disabled = Number(field.value) <= least
    more.disabled = Number(field.value) >= most
  }
  const move = (by: number) => {
    const next = Number((Number(field.value) + by).toFixed(1))
    if (!(next >= least && next <= most)) return
    field.value = String(next)
    showBounds()
    onChange(field.value)
  }
  less.addEventListener('click', () => move(-step))
  more.addEventListener('click', () => move(step))
  showBounds()
  return made('div', 'reading-field reading-stepper', less, field, more)
}

function toggle(label: string, isOn: boolean, onChange: (isOn: boolean) => void): HTMLElement {
  const button = made('button', 'reading-switch')
  button.type = 'button'
  button.role = 'switch'
  button.ariaLabel = label
  const show = (checked: boolean) => {
    button.classList.toggle('is-checked', checked)
    button.ariaChecked = String(checked)
  }
  show(isOn)
  button.addEventListener('click', () => {
    const checked = button.ariaChecked !== 'true'
    show(checked)
    onChange(checked)
  })
  return button
}
