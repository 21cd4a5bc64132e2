import type { BridgeName } from '../../base/bridge_types.ts'
import { isMac } from '../../base/env.ts'
import type { WindowOptions } from '../shell/window_options.ts'

export interface WindowKind {
  readonly bridge: BridgeName
  readonly title?: string
  readonly options: WindowOptions
  /** By day. */
  readonly background?: string
  /** Whose child it is: nobody's unless the page that asked for it owns it. */
  readonly parent?: 'requesting'
  /** Closing hides it, and its page lives on. */
  readonly isPersistent?: boolean
  /** Its page gets the record that it was opened with, as `get_data`; `again` also when it is shown anew. */
  readonly getsData?: 'once' | 'again'
  /** The page itself decides when it shows. */
  readonly showsItself?: boolean
}

const GREY = '#EEEEEE'
const fixed = (width: number, height: number) => ({ width, height, resizable: false, maximizable: false })
/** Neither to be maximised nor minimised. */
const locked = (width: number, height: number) => ({ ...fixed(width, height), minimizable: false })

/** Every dialog and tool window that pages ask for; the name of a kind is its page's. */
export const WINDOW_KINDS = {
  cloud: { bridge: 'main_api', title: '云文件', options: fixed(1070, 667), isPersistent: true },
  'transfer-list': {
    bridge: 'main_api',
    title: '文件传输列表',
    options: locked(880, 349),
    parent: 'requesting',
    isPersistent: true,
    showsItself: true,
  },
  'custom-prev': {
    bridge: 'preview_api',
    title: '图片预览',
    options: { width: 880, height: 600, minWidth: 300, minHeight: 300 },
    background: GREY,
    getsData: 'again',
  },
  export: {
    bridge: 'export_api',
    options: { ...locked(410, 235), y: 100, modal: true },
    parent: 'requesting',
    getsData: 'once',
    showsItself: true,
  },
  'add-article': { bridge: 'common_api', options: { ...locked(480, 488), modal: !isMac }, parent: 'requesting' },
  'app-updater': {
    bridge: 'common_api',
    title: '更新',
    options: { ...locked(320, 352), resizable: true, minWidth: 320, maxWidth: 320, minHeight: 300, maxHeight: 520 },
    parent: 'requesting',
    getsData: 'once',
  },
  'cloud-image-choose': {
    bridge: 'common_api',
    title: '小笔记插入图片',
    options: locked(700, 585),
    parent: 'requesting',
  },
  feedback: { bridge: 'main_api', title: '问题反馈', options: locked(410, 570), parent: 'requesting' },
  'feedback-list': { bridge: 'main_api', title: '我的反馈', options: fixed(800, 600) },
  'personal-center': {
    bridge: 'personal_api',
    title: '个人中心',
    options: fixed(642, 522),
    background: GREY,
    isPersistent: true,
  },
  'login-set': {
    bridge: 'personal_api',
    title: '设置',
    options: fixed(642, 522),
    background: GREY,
    isPersistent: true,
    getsData: 'once',
  },
  'nimble-star': {
    bridge: 'main_api',
    options: { ...locked(1080, 640), modal: !isMac },
    parent: 'requesting',
  },
  'mentra-settings': { bridge: 'main_api', title: '更多', options: fixed(1100, 760), getsData: 'again' },
  'third-party-vidi-settings': {
    bridge: 'main_api',
    title: '第三方Vidi设置',
    options: fixed(1160, 820),
    getsData: 'again',
  },
} as const satisfies Record<string, WindowKind>

export type WindowKindName = keyof typeof WINDOW_KINDS
