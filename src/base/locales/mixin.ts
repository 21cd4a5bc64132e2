import { type LanguageTable, type LocaleCode, language, locale } from './lang.ts'

interface LanguageBridge {
  getLanguage?: () => LanguageTable
  getLocale?: () => LocaleCode
}

const bridge = (): LanguageBridge => (globalThis as { shell?: LanguageBridge }).shell ?? {}

/** The texts and the locale that the main process has chosen, asked for in a page. */
export const getLanguage = (): LanguageTable => bridge().getLanguage?.() ?? language
export const getLocale = (): LocaleCode => bridge().getLocale?.() ?? locale
