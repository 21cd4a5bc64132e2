import type { EditorConfig } from '../../../base/editor_style.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import type {} from '../../editor/types.ts'

/** How rich notes look: "1" official, "2" elegant. */
export type EditorStyle = '1' | '2'

/** Each key is the name of an editor command too. */
export interface EditorStylePreset {
  JmqH1FontSize: number
  JmqH2FontSize: number
  JmqH3FontSize: number
  JmqLineheight: number
  JmqLinewidth: string
  JmqMarginNum: number
  JmqPFontSize: number
  JmqSetFontFamily: string
  JmqTextindent: number
  JmqHeaderColor?: string
}

const DEFAULT_PRESET: EditorStylePreset = {
  JmqH1FontSize: 24,
  JmqH2FontSize: 22,
  JmqH3FontSize: 20,
  JmqLineheight: 1.6,
  JmqLinewidth: '窄',
  JmqMarginNum: 0,
  JmqPFontSize: 16,
  JmqSetFontFamily: 'PingFang SC, Microsoft YaHei',
  JmqTextindent: 0,
}

export const EDITOR_STYLE_PRESETS: Readonly<Record<EditorStyle, Readonly<EditorStylePreset>>> = {
  '1': {
    JmqH1FontSize: 26,
    JmqH2FontSize: 22,
    JmqH3FontSize: 20,
    JmqLineheight: 1.8,
    JmqLinewidth: '宽',
    JmqMarginNum: 0,
    JmqPFontSize: 16,
    JmqSetFontFamily: '苹方-简, 微软雅黑, PingFang SC, Microsoft YaHei',
    JmqTextindent: 0,
    JmqHeaderColor: '#1f232a',
  },
  '2': {
    JmqH1FontSize: 22,
    JmqH2FontSize: 20,
    JmqH3FontSize: 18,
    JmqLineheight: 1.6,
    JmqLinewidth: '宽',
    JmqMarginNum: 0,
    JmqPFontSize: 18,
    JmqSetFontFamily: '霞婺文楷',
    JmqTextindent: 0,
  },
}

/** What the user has changed of a style, beside its preset. */
const OVERRIDES = { '1': 'editorOfficialSetting', '2': 'editorElegantSetting' } as const

type StyleValue = string | number

export const getEditorStyle = (): EditorStyle => (pageStorage.getText('editorStyle') === '1' ? '1' : '2')

export function setEditorStyle(style: EditorStyle): void {
  pageStorage.setText('editorStyle', style)
}

export const getEditorStyleSettings = (style: EditorStyle): EditorStylePreset => ({
  ...EDITOR_STYLE_PRESETS[style],
  ...storedOverrides(style),
})

/** Changes one value of a style, on screen and for good. */
export function setEditorStyleSetting(style: EditorStyle, key: keyof EditorStylePreset, value: StyleValue): void {
  if (!runInEditor(key, value))
    shell.send('notify_main', { event: 'set-mceBase_style', data: { style, cmd: key, value } })
  const { [key]: before, ...others } = storedOverrides(style)
  if (before === value) return
  const isPreset = EDITOR_STYLE_PRESETS[style][key] === value
  pageStorage.setJson(OVERRIDES[style], isPreset ? others : { ...others, [key]: value })
}

export function applyEditorStyle(style: EditorStyle): void {
  const value = getEditorStyleSettings(style)
  if (!runInEditor('JmqSetAllEditorStyle', value))
    shell.send('notify_main', { event: 'set-mceBase_style', data: { style, value } })
}

export function resetEditorStyle(style: EditorStyle): void {
  pageStorage.remove(OVERRIDES[style])
}

/** The core, which writes the pages to be printed, cannot read page storage. */
export function storeStylesForCore(): void {
  const config: EditorConfig = {
    official: getEditorStyleSettings('1'),
    elegant: getEditorStyleSettings('2'),
    chosen: getEditorStyle() === '1' ? 'official' : 'elegant',
  }
  const path = shell.cacheJoin([shell.cachePath, 'data', storag.getUserId(), 'editorConfig'])
  try {
    shell.writeFileSync(path, JSON.stringify(config))
  } catch (error) {
    // an export goes elsewhere, and can do with the look that was stored before
    shell.logger.error('[note_style] the core has an older look', error)
  }
}

/** For the editor's auto-height mode. */
export function applyDefaultEditorStyle(): void {
  for (const [key, value] of Object.entries(DEFAULT_PRESET)) runInEditor(key, value)
}

function storedOverrides(style: EditorStyle): Partial<EditorStylePreset> {
  const stored = pageStorage.getJson(OVERRIDES[style])
  if (typeof stored !== 'object' || !stored) return {}
  const { JmqMargin: _obsolete, ...overrides } = stored as Record<string, unknown>
  return overrides as Partial<EditorStylePreset>
}

/** Only the main window's page has the editor. */
function runInEditor(command: string, value: unknown): boolean {
  if (!window.JSHook) return false
  window.mceditorJmq?.activeEditor?.execCommand(command, false, value)
  return true
}
