import { isMas } from '../../../base/env.ts'
import * as pictures from './pictures.ts'

export interface SidebarMenu {
  readonly name: string
  /** Symbols of the glyph sprite. */
  readonly icon: string
  readonly iconActive: string
  readonly event: string
  readonly children?: readonly SidebarMenu[]
}

export const SIDEBAR_MENUS_NEW: readonly SidebarMenu[] = [
  { name: '笔记', icon: '#icon-notes', iconActive: '#icon-notes-active', event: 'notes' },
  {
    name: '日程',
    icon: '#icon-schedule',
    iconActive: '#icon-schedule-active',
    event: 'schedule',
    children: [
      { name: '日历', icon: '#icon-calendar', iconActive: '#icon-calendar-active', event: 'calendar' },
      { name: '任务', icon: '#icon-things', iconActive: '#icon-things-active', event: 'things' },
      { name: '关注星', icon: '#icon-nimble', iconActive: '#icon-nimble-active', event: 'nimble' },
    ],
  },
  {
    name: '文档空间',
    icon: '#icon-book',
    iconActive: '#icon-book-active',
    event: 'book',
    children: [
      // Routes and stored entries know this key as it is spelled here.
      { name: 'Office中心', icon: '#icon-office', iconActive: '#icon-office-active', event: 'book_offcie' },
      { name: '书架', icon: '#icon-bookshelf', iconActive: '#icon-bookshelf-active', event: 'book_bookshelf' },
      { name: '云盘', icon: '#icon-drive', iconActive: '#icon-drive-active', event: 'book_cloud' },
      { name: '文件驿站', icon: '#icon-fileport', iconActive: '#icon-fileport-active', event: 'book_fileport' },
    ],
  },
]

export const SIDEBAR_ALL = [
  {
    title: '全部',
    name: 'notes',
    icon: 'all',
    activeIcon: 'alls',
    element: 'button',
    event: 'handleClickToRecent',
    checked: true,
  },
] as const

export const SIDEBAR_DEL = {
  title: '回收站',
  name: 'recycle',
  icon: 'deleted',
  activeIcon: 'deleteds',
  event: 'handleRecycle',
  element: 'button',
  rightList: [{ label: '清空回收站', event: 'handleClearRecycle' }],
} as const

/** The domains that a sync reports on; it has finished when each of them has. */
export const SYNC_MENUS = [
  { name: '笔记', icon: 'notes', event: 'notes' },
  { name: '日历', icon: 'calendar', event: 'calendar' },
  { name: '任务', icon: 'things', event: 'things' },
  { name: '文档空间', icon: 'book', event: 'book' },
] as const

export interface PersonalCenterMenu {
  readonly name: 'account' | 'qvCloud' | 'update' | 'other' | 'proxy' | 'feedback' | 'about'
  /** A glyph's class. */
  readonly icon: string
  readonly title: string
  readonly checked: boolean
  readonly src: string
  /** Carries a red dot while an update waits. */
  readonly showTip?: boolean
}

export function personalCenterMenus(fromAppStore: boolean): readonly PersonalCenterMenu[] {
  const { personAccount, personCloud, personUpdate, personOther, personProxy, personFeedback, personAbout } = pictures
  const menus: readonly PersonalCenterMenu[] = [
    { name: 'account', icon: 'icon-account', title: '账号', checked: false, src: personAccount },
    { name: 'qvCloud', icon: 'icon-strivo', title: '墨笺云', checked: false, src: personCloud },
    { name: 'update', icon: 'icon-update1', title: '版本信息', checked: false, src: personUpdate, showTip: true },
    { name: 'other', icon: 'icon-aboutus', title: '更多设置', checked: false, src: personOther },
    { name: 'proxy', icon: 'icon-dailishezhi', title: '代理设置', checked: false, src: personProxy },
    { name: 'feedback', icon: 'icon-aboutus', title: '问题反馈', checked: false, src: personFeedback },
    { name: 'about', icon: 'icon-aboutus', title: '关于我们', checked: false, src: personAbout },
  ]
  // The store updates its programs itself.
  return fromAppStore ? menus.filter(({ name }) => name !== 'update') : menus
}

export const PERSONAL_CENTER_MENUS = personalCenterMenus(isMas)

export interface CloudSidebarItem {
  readonly title: string
  /** The page to show. */
  readonly name: 'content' | 'image'
  readonly src: string
  readonly activeSrc: string
  readonly fileType: 'all' | 'ebook' | 'office' | 'image'
}

export const CLOUD_SIDEBAR_ITEMS: readonly CloudSidebarItem[] = [
  {
    title: '全部',
    name: 'content',
    src: pictures.cloudSidebarAll,
    activeSrc: pictures.cloudSidebarAllActive,
    fileType: 'all',
  },
  {
    title: '书籍',
    name: 'content',
    src: pictures.cloudSidebarBooks,
    activeSrc: pictures.cloudSidebarBooksActive,
    fileType: 'ebook',
  },
  {
    title: '文档',
    name: 'content',
    src: pictures.cloudSidebarFiles,
    activeSrc: pictures.cloudSidebarFilesActive,
    fileType: 'office',
  },
  {
    title: '图片',
    name: 'image',
    src: pictures.cloudSidebarPics,
    activeSrc: pictures.cloudSidebarPicsActive,
    fileType: 'image',
  },
]
