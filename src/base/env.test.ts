import { expect, test } from 'vitest'
import { platformFlags, updatePackageName } from './env.ts'

const host = { platform: 'linux', release: '6.1.0', mode: '', isMas: false, overrides: '' }

test.each([
  ['Linux goes the Windows ways', {}, { isWin: true, isLinux: true, isWin7: false, isPro: true }, 'deb'],
  ['Windows 7', { platform: 'win32', release: '6.1.7601' }, { isWin: true, isLinux: false, isWin7: true }, 'exe'],
  ['Windows 10', { platform: 'win32', release: '10.0.1' }, { isWin7: false, isUpdaterOff: false }, 'exe'],
  ['OpenHarmony', { platform: 'openharmony', mode: 'test' }, { isHar: true, isWin: false, isPro: false }, 'hap'],
  [
    'what Linux lacks',
    {},
    { isAssistantOff: true, isOpenModelOff: true, isUpdaterOff: true, isPdfExportOff: true },
    'deb',
  ],
  [
    'a setting brings one of them back',
    { overrides: 'isAssistantOff=0, nonsense=1' },
    { isAssistantOff: false, isUpdaterOff: true },
    'deb',
  ],
])('%s', (_case, change, expected, ending) => {
  const flags = platformFlags({ ...host, ...change })
  expect(flags).toMatchObject(expected)
  expect(flags).not.toHaveProperty('nonsense')
  expect(updatePackageName(flags)).toBe(`墨笺笔记PC端更新包.${ending}`)
})
