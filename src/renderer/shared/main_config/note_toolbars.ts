import { NOTE_TYPE } from '../../../base/constants.ts'
import { type ByNoteType } from '../../../base/note_types.ts'
import { RECORD_VIEW } from './export_formats.ts'

export interface NoteTool {
  readonly tip?: string
  /** A name of the icon table, or a glyph's name without "icon-". */
  readonly icon?: string
  /** The tool bar draws only buttons; the note's page fills in the others, each in a slot named like its event. */
  readonly element: 'button' | 'popover' | 'select' | 'radio'
  readonly event: string
  /** Opens export and sharing. */
  readonly isExport?: true
  /** Opens the choice of what to save the note as. */
  readonly isSaveas?: true
  readonly children?: readonly NoteTool[]
  readonly data?: readonly unknown[]
}

const SHORTCUT: NoteTool = { tip: '快捷键', icon: 'SVG_richShortcut', element: 'button', event: 'shortcut' }
const HISTORY: NoteTool = { tip: '历史版本', icon: 'SVG_richHistory', element: 'button', event: 'history' }
const FOCUS: readonly NoteTool[] = [
  { tip: '专注模式', icon: 'SVG_recordFullScreen', element: 'popover', event: 'fullScreen' },
  { tip: '取消专注模式', icon: 'SVG_recordFullScreenCancel', element: 'popover', event: 'fullScreenCancel' },
]

export const NOTE_DETAIL_TOOLBARS = {
  [NOTE_TYPE.RICH]: [
    { tip: '导出与分享', icon: 'fenxiang', element: 'popover', event: 'export', isExport: true },
    { tip: '样式风格及大纲', icon: 'SVG_richStyle', element: 'popover', event: 'mceStyleMore' },
    {
      tip: '更多',
      icon: 'SVG_recordMore',
      element: 'popover',
      event: 'more',
      children: [
        { tip: '查找与替换', icon: 'SVG_richSearch', element: 'button', event: 'search' },
        SHORTCUT,
        { tip: '页面信息', icon: 'SVG_richPageinfo', element: 'popover', event: 'pageinfo' },
        HISTORY,
      ],
    },
    ...FOCUS,
    { element: 'radio', event: 'radio', data: [] },
  ],
  [NOTE_TYPE.MIND]: [
    { tip: '更多', icon: 'SVG_recordMore', element: 'popover', event: 'more', children: [SHORTCUT, HISTORY] },
    ...FOCUS,
  ],
  [NOTE_TYPE.COMPLEX]: [
    { tip: '另存为', icon: 'save', element: 'popover', event: 'saveas', isSaveas: true },
    { tip: '导出与分享', icon: 'fenxiang', element: 'popover', event: 'export', isExport: true },
    { tip: '转写文字', icon: 'OCR1', element: 'select', event: 'ocr' },
    { tip: '缩略图目录', icon: 'mulu', element: 'select', event: 'thumb' },
  ],
  [NOTE_TYPE.RECORD]: {
    [RECORD_VIEW.RECORDING]: [
      { tip: '查找与替换', icon: 'SVG_recordSearch', element: 'popover', event: 'search' },
      { tip: '更多', icon: 'SVG_recordMore', element: 'popover', event: 'roleSettings' },
      ...FOCUS,
    ],
    [RECORD_VIEW.SUMMARY]: [
      { tip: '导出与分享', icon: 'fenxiang', element: 'popover', event: 'export' },
      { tip: '重新生成会议纪要', icon: 'refresh', element: 'button', event: 'reCreate' },
    ],
  },
  [NOTE_TYPE.MIXTURE]: [{ tip: '更多', icon: 'SVG_mixmore', element: 'popover', event: 'roleSettings' }, ...FOCUS],
} as const satisfies ByNoteType<readonly NoteTool[] | Record<string, readonly NoteTool[]>>
