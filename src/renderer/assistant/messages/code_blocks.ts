/** Gives the code blocks of an answer their label, colours and buttons, and draws its formulas and diagrams. */
import { h, render } from 'vue'
import { MentraVidiIcon, type MentraVidiIconName } from '../../icons/mentra_vidi_icon.ts'
import { HtmlCleaner } from '../../shared/html/clean_html.ts'
import { DoneMessage } from '../../shared/reset_message.ts'

const codeLanguageAliases: Readonly<Record<string, string>> = { sh: 'bash', shellscript: 'bash' }
const COPIED_MS = 1200
const GUESSED_FROM = 500
const FORMULA = /\$|\\\(|\\\[/
/** Formulas in dollars, or a dollar that belongs to none. */
const DOLLARS = /\$\$[^]+?\$\$|\$(?![\s$])(?:[^$\n]*[^\s$])?\$(?!\d)|\$/g
const LOOSE_DOLLAR = 'loose-dollar'
const formulaDelimiters = [
  { left: '$$', right: '$$', display: true },
  { left: '$', right: '$', display: false },
  { left: String.raw`\(`, right: String.raw`\)`, display: false },
  { left: String.raw`\[`, right: String.raw`\]`, display: true },
]

/** Asked for once: each further `import()` searches the whole page for the files of its chunk, for every block. */
let highlighting: Promise<typeof import('highlight.js/lib/common')> | undefined

/** The text of each block as it is copied. */
const codeTexts = new WeakMap<Element, string>()
const cleaner = new HtmlCleaner({ onlyTags: ['span'], onlyAttributes: ['class'] })

/** Each block once, however often this is called. */
export function enhanceMessageCodeBlocks(root: Element): void {
  for (const code of root.querySelectorAll<HTMLElement>('pre > code:not([data-mentra-code-enhanced])')) {
    const { parentElement: block } = code
    if (!block) continue
    code.dataset.mentraCodeEnhanced = 'true'
    const named = [...code.classList].find((name) => name.startsWith('language-'))?.slice('language-'.length) ?? ''
    const language = codeLanguageAliases[named.toLowerCase()] ?? named.toLowerCase()
    const text = cleanCodeBlockText(code.textContent, [named.toLowerCase(), language])
    codeTexts.set(block, text)
    if (code.textContent !== text) code.textContent = text
    if (language && language !== 'plaintext') block.dataset.language = language
    const isDiagram = language === 'mermaid'
    block.classList.toggle('is-mermaid-code-block', isDiagram)
    const scroll = Object.assign(document.createElement('div'), { className: 'message-code-scroll' })
    code.replaceWith(scroll)
    scroll.append(code)
    addCodeBlockActions(block, !isDiagram)
    if (isDiagram) void drawDiagram(block, text)
    else void highlight(code, text, language)
  }
  if (FORMULA.test(root.textContent)) void typesetFormulas(root)
}

/** Models repeat the language in the first line. */
export function cleanCodeBlockText(text: string, languages: readonly string[]): string {
  const [first = '', ...rest] = text.replaceAll('\r\n', '\n').split('\n')
  const isRepeated = rest.some(Boolean) && languages.includes(first.trim().toLowerCase()) && first.trim() !== ''
  return isRepeated ? rest.join('\n').replace(/^\n+/, '') : [first, ...rest].join('\n')
}

/** Whether the click was on one of the buttons. */
export function handleCodeBlockClick(target: Element): boolean {
  const button = target.closest<HTMLElement>('[data-code-wrap-btn], [data-code-copy-btn]')
  const block = button?.closest('pre')
  if (!button || !block) return false
  if (button.dataset.codeWrapBtn) setCodeWrapButtonState(button, block.classList.toggle('is-code-wrap-enabled'))
  else {
    const text = codeTexts.get(block)?.replace(/\n$/, '') ?? ''
    if (!text.trim()) return true
    shell.clipboard.writeText(text)
    DoneMessage.success('已复制')
    setCodeCopyButtonState(button, true)
    setTimeout(() => setCodeCopyButtonState(button, false), COPIED_MS)
  }
  return true
}

async function highlight(code: HTMLElement, text: string, language: string): Promise<void> {
  const { default: highlighter } = await (highlighting ??= import('highlight.js/lib/common'))
  code.classList.add('hljs')
  try {
    // The beginning tells the language well enough; to try all of them on a long text would hold the page.
    const isKnown = highlighter.getLanguage(language) !== undefined
    const likely = isKnown ? language : highlighter.highlightAuto(text.slice(0, GUESSED_FROM)).language
    if (!likely) return
    const { value } = highlighter.highlight(text, { language: likely, ignoreIllegals: true })
    code.replaceChildren(cleaner.fragment(value))
  } catch (error) {
    console.warn('[mentra] code stays without colours', error)
  }
}

async function typesetFormulas(root: Element): Promise<void> {
  const [{ default: renderMathInElement }] = await Promise.all([
    import('katex/contrib/auto-render'),
    import('katex/dist/katex.min.css'),
  ])
  if (!root.isConnected) return
  releaseLooseDollars(root)
  // what it cannot read stays as its source
  renderMathInElement(root as HTMLElement, {
    delimiters: formulaDelimiters,
    ignoredTags: ['script', 'noscript', 'style', 'textarea', 'pre', 'code', 'option'],
    ignoredClasses: ['katex', 'note-item', 'file-md-item', 'code', LOOSE_DOLLAR],
    errorCallback: () => undefined,
  })
}

/** "$5 和 $6" is no formula: within one, neither dollar has a space at its inner side. */
function releaseLooseDollars(root: Element): void {
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  const texts: Text[] = []
  while (walker.nextNode()) texts.push(walker.currentNode as Text)
  const loose: Text[] = []
  for (const text of texts) {
    if (!text.data.includes('$') || text.parentElement?.closest(`pre, .code, .katex, .${LOOSE_DOLLAR}`)) continue
    const places = [...text.data.matchAll(DOLLARS)].filter(([found]) => found === '$').map(({ index }) => index)
    for (const place of places.toReversed()) {
      text.splitText(place + 1)
      loose.push(text.splitText(place))
    }
  }
  for (const text of loose) {
    const span = Object.assign(document.createElement('span'), { className: LOOSE_DOLLAR })
    text.replaceWith(span)
    span.append(text)
  }
}

let diagrams = 0

/** As a picture: nothing in it runs, loads or touches the page. */
async function drawDiagram(block: HTMLElement, text: string): Promise<void> {
  try {
    const { default: mermaid } = await import('mermaid')
    mermaid.initialize({
      startOnLoad: false,
      securityLevel: 'strict',
      theme: 'default',
      fontFamily: 'sans-serif',
      suppressErrorRendering: true,
    })
    const { svg } = await mermaid.render(`mentra-diagram-${++diagrams}`, text)
    const picture = Object.assign(new Image(), { className: 'mermaid-picture', alt: text })
    const drawing = new DOMParser().parseFromString(svg, 'text/html').querySelector('svg')
    const { width = 0, height = 0 } = drawing?.viewBox.baseVal ?? {}
    if (!drawing || !width) throw new Error('no drawing')
    drawing.setAttribute('width', String(width))
    drawing.setAttribute('height', String(height))
    picture.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(drawing))}`
    await picture.decode()
    block.querySelector('.message-code-scroll')?.replaceChildren(picture)
    block.dataset.mermaidRendered = 'true'
  } catch (error) {
    console.warn('[Mentra] Mermaid render failed', error)
    block.dataset.mermaidRenderFailed = 'true'
  }
}

function addCodeBlockActions(block: Element, canWrap: boolean): void {
  const bar = Object.assign(document.createElement('div'), { className: 'message-code-actions' })
  if (canWrap) {
    const wrap = buttonWith('wrap')
    wrap.dataset.codeWrapBtn = 'true'
    setCodeWrapButtonState(wrap, false)
    bar.append(wrap)
  }
  const copy = buttonWith('copy', 'check')
  copy.dataset.codeCopyBtn = 'true'
  setCodeCopyButtonState(copy, false)
  bar.append(copy)
  block.append(bar)
}

function buttonWith(...icons: MentraVidiIconName[]): HTMLButtonElement {
  const button = Object.assign(document.createElement('button'), { type: 'button', className: 'ai-tools-button' })
  const drawn = icons.map((name) => h(MentraVidiIcon, { name }))
  render(h('span', drawn), button)
  return button
}

function setCodeWrapButtonState(button: HTMLElement, isOn: boolean): void {
  button.title = isOn ? '禁用自动换行' : '启用自动换行'
  button.ariaPressed = String(isOn)
}

function setCodeCopyButtonState(button: HTMLElement, isCopied: boolean): void {
  button.dataset.copied = String(isCopied)
  button.title = isCopied ? '已复制' : '复制代码'
}
