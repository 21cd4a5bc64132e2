import { expect, test } from 'vitest'
import * as lang from './lang.ts'

test.each([
  ['zh-TW', 'zh', '退出'],
  ['zh-HK', 'en', 'Quit'],
  ['zh', 'zh', '退出'],
  ['de', 'en', 'Quit'],
])('%s', (systemLocale, locale, close) => {
  lang.getLanguage({ getLocale: () => systemLocale })
  expect([lang.locale, lang.language.close]).toEqual([locale, close])
})
