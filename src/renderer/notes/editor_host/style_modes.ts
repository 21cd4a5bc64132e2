import { type Declarations, declarationsText, FIXED_SIZES, REPORT_STYLE } from '../../../base/editor_style.ts'
import { TITLE_ID } from '../../editor/model/note_title.ts'
import { editorHost } from '../hosts.ts'
import { lockEditor, switchEditorModules, theEditor } from './editor_instance.ts'

/**
 * Views that borrow the editor change its look with one style element each. The editor's own style sheet reads
 * the properties that are set here.
 */

const INSERT_MS = 50
const important = (style: Declarations) => declarationsText(style, ' !important')

const READ = `#${TITLE_ID}, .mce-content-body { --max-width: 740px !important; }
.mce-content-body {
  ${important(FIXED_SIZES)}
  --padding-left: 40px !important;
  --h1-margin-top: 26px !important;
  --h1-margin-bottom: 10px !important;
  --h2-margin-top: 22px !important;
  --h2-margin-bottom: 10px !important;
  --h3-margin-top: 20px !important;
  --h3-margin-bottom: 10px !important;
  --common-row-line-height: 26px !important;
  --common-row-margin-top: 8px !important;
  --common-row-margin-bottom: 8px !important;
  --common-block-margin-top: 16px !important;
  --common-block-margin-bottom: 16px !important;
  --percent-num: 1 !important;
  --font-family: 'SourceHanSansCN', var(--sans) !important;
  font-family: 'SourceHanSansCN', var(--sans) !important;
}
.mce-content-body > :first-child { margin-top: 0 !important; }
html, body { overflow: hidden !important; }`

const indented = `.mce-content-body > :not(div) { margin-left: var(--padding-left); }
#${TITLE_ID} { display: none; }`

/** The same writing as in the text note itself, in half the window. */
const DOUBLE = `.mce-content-body {
  --padding-left: 8px !important; /* beside the margin that the text has anyway */
  padding-top: 24px !important;
  --p-indent: 0em !important;
  --h1-fontsize: 26px !important;
  --h2-fontsize: 22px !important;
  --h3-fontsize: 20px !important;
  --custom-font-size: 17px !important;
  --custom-line-height: 1.7 !important;
  --header-color: var(--ink-1) !important;
}
${indented}`

const REPORT = `.mce-content-body {
  ${important(REPORT_STYLE)}
  --padding-left: 40px !important;
  margin-top: 46px;
}
${indented}`

const RECORD_AIMAP = `.mce-content-body { min-height: 0 !important; padding: 16px 0 0 !important; }
${indented}
.mce-meeting-summary-dialog { width: min(684px, 100% - 80px); margin: 0 auto; padding-bottom: 40px; }
.record-summary-toolbar {
  display: flex;
  gap: 4px;
  margin-top: 24px;
  padding-top: 8px;
  border-top: 1px solid var(--line);
}
.record-summary-toolbar button {
  display: grid;
  place-items: center;
  width: 28px;
  height: 28px;
  padding: 0;
  border: 0;
  border-radius: var(--corner-2);
  background: none;
  color: var(--ink-2);
  cursor: pointer;
}
.record-summary-toolbar button:first-child { margin-left: -6px; }
.record-summary-toolbar button:hover { background: var(--hover); }
.record-summary-toolbar button[aria-pressed='true'] { color: var(--accent); }
.record-summary-toolbar button:disabled { color: var(--ink-4); }`

const STYLES = {
  'read-mode-style': READ,
  'doble-mode-style': DOUBLE,
  'record-aimap-mode-style': RECORD_AIMAP,
  'report-mode-mode-style': REPORT,
} as const
type Mode = keyof typeof STYLES

const waiting = new Map<Mode, number>()

export function setReadModeStyle(on: boolean): void {
  const editor = theEditor()
  const body = editor?.getBody()
  if (!editor || !body) return
  if (!on) return switchOff('read-mode-style')
  if (!find('read-mode-style')) body.parentElement?.append(styleElement('read-mode-style'))
  editor.selection.collapse() // the bar over selected words would cover what the pen has written
  editor.getWin().scrollTo(0, 0)
}

/** A handwritten note stands beside its text. */
export function setDoubleModeStyle(on: boolean, lockEditing = false): void {
  if (on) insertSoon('doble-mode-style')
  else switchOff('doble-mode-style')
  editorHost.doubleViewShown = on
  if (on && lockEditing) disableEditing()
  else enableEditing()
}

export function setReportModeStyle(on: boolean): void {
  if (on) insertSoon('report-mode-mode-style')
  else switchOff('report-mode-mode-style')
}

let isPreviewing = false

/** The preview of a recording's map: what could be done in the editor before is possible again afterwards. */
export function setRecordAimapModeStyle(on: boolean, lockEditing = true): void {
  const editor = theEditor()
  if (!editor?.getDoc()) return
  if (on) {
    insertSoon('record-aimap-mode-style')
    isPreviewing = true
    if (lockEditing) disableEditing()
    else enableEditing()
  } else {
    switchOff('record-aimap-mode-style')
    if (isPreviewing) enableEditing()
    isPreviewing = false
  }
}

function disableEditing(): void {
  lockEditor('module', true)
  switchEditorModules(true)
}

function enableEditing(): void {
  lockEditor('module', false)
  switchEditorModules(false)
}

/** The editor may still be switching between views. */
function insertSoon(mode: Mode): void {
  if (waiting.has(mode) || find(mode)) return
  const insert = () => {
    waiting.delete(mode)
    // a frame on its way out has no head any more
    if (!find(mode)) theEditor()?.getDoc()?.querySelector('head')?.append(styleElement(mode))
  }
  waiting.set(mode, window.setTimeout(insert, INSERT_MS))
}

function switchOff(mode: Mode): void {
  window.clearTimeout(waiting.get(mode))
  waiting.delete(mode)
  find(mode)?.remove()
}

const find = (mode: Mode) => theEditor()?.getDoc()?.getElementById(mode)

function styleElement(mode: Mode): HTMLStyleElement {
  const style = (theEditor()?.getDoc() ?? document).createElement('style')
  style.id = mode
  style.textContent = STYLES[mode]
  return style
}
