/** Texts of the tray and its menu. */
const TEXTS = {
  zh: {
    strivo: '墨笺笔记',
    open: '打开',
    desktop_show: '显示桌面便签',
    desktop_hide: '隐藏桌面便签',
    close: '退出',
  },
  en: {
    strivo: 'Strivo',
    open: 'Show main',
    desktop_show: 'Show desktop note',
    desktop_hide: 'Hide desktop note',
    close: 'Quit',
  },
} as const

export type LocaleCode = keyof typeof TEXTS
export type LanguageTable = Readonly<Record<keyof (typeof TEXTS)['zh'], string>>

/** What the main process has chosen; pages ask it through their bridge. */
export let locale: LocaleCode = 'zh'
export let language: LanguageTable = TEXTS.zh

/** Chooses the language for the shell's locale: Chinese for these three, English for every other. */
export function getLanguage(application: { getLocale(): string }): LanguageTable {
  locale = ['zh', 'zh-CN', 'zh-TW'].includes(application.getLocale()) ? 'zh' : 'en'
  language = TEXTS[locale]
  return language
}
