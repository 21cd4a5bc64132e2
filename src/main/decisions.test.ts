import { expect, test } from 'vitest'
import { getScaleFromArgs, scaleThatFits } from './settings/display_scale.ts'
import { SleepPrevention } from './lifecycle/power_source.ts'
import { firstBounds } from './shell/window.ts'
import { recoveryStep } from './lifecycle/renderer_gone.ts'
import { mainWindowPlace } from './windows/main_window.ts'
import { buildStrivoLinkNotifyPayload, findStrivoLinkInArgs } from '../base/strivo_links.ts'

test.each([
  ['strivo://note/a%20b/extra?x=1', 'open-note__detail', 'a b'],
  ['STRIVO://Schedule/7#top', 'open-schedule__detail', '7'],
  ['strivo://thing/42?x=1#y', 'open-thing__detail', '42'],
  ['strivo://note/%E0%A4%A', undefined, ''],
  ['strivo://note/%20', undefined, ''],
  ['strivo://book/1', undefined, ''],
  ['https://example.org/strivo://note/1', undefined, ''],
])('the link %s', (url, event, id) => {
  expect(buildStrivoLinkNotifyPayload(url)).toEqual(event && { event, data: { id, url } })
  expect(findStrivoLinkInArgs(['--quit', url])).toBe(event ? url : '')
})

test.each([
  [1536, 816, 1.25, undefined],
  [1280, 672, 1.5, 1.44],
  [1024, 640, 1, 0.867],
  [1180, 699.9, 1, undefined],
])('a work area of %d x %d at scale %d', (width, height, scaleFactor, scale) => {
  expect(scaleThatFits({ scaleFactor, workArea: { x: 0, y: 0, width, height } })).toBe(scale)
})

test.each([
  ['a tool window', { width: 1100, height: 760, resizable: false }, { x: 90, y: 30, width: 1100, height: 690 }],
  ['a small one', { width: 642, height: 522, resizable: false }, { x: 318, y: 114, width: 642, height: 522 }],
  ['one of odd height', { width: 880, height: 349, resizable: false }, { x: 200, y: 200, width: 880, height: 350 }],
  [
    'one from a larger screen',
    { x: 1300, y: 40, width: 1800, height: 1000 },
    { x: 1300, y: 40, width: 1800, height: 1000 },
  ],
])('where %s opens on a small screen', (_case, options, bounds) => {
  const workArea = { x: 0, y: 30, width: 1280, height: 690 }
  expect(firstBounds(options, { workArea, scaleFactor: 1.5 })).toEqual(bounds)
})

test.each([
  ['the first time', undefined, { width: 1180, height: 700 }],
  ['after its screen has become lower', { x: 9, y: 40, w: 1200, h: 1000 }, { x: 9, y: 40, width: 1200, height: 740 }],
  ['on a small second screen', { x: 1300, y: 0, w: 900, h: 700 }, { x: 1300, y: 0, width: 1024, height: 600 }],
  ['after that was taken away', { x: 2500, y: 0, w: 1900, h: 700 }, { width: 1280, height: 700 }],
])('the main window is no larger than its screen: %s', (_case, info, place) => {
  const primary = { x: 0, y: 30, width: 1280, height: 740 }
  const small = { x: 1280, y: 0, width: 1024, height: 600 }
  const { minWidth, minHeight, ...found } = mainWindowPlace(info, [primary, small], primary)
  expect(found).toEqual(place)
  expect([minWidth, minHeight]).toEqual([Math.min(1180, place.width), Math.min(700, place.height)])
})

test.each([
  ['1.25', 1.25],
  ['0', undefined],
  ['abc', undefined],
  ['-1', undefined],
])('a scale of %s on the command line', (text, scale) => {
  expect(getScaleFromArgs(['strivo://note/1', `--strivo-scale=${text}`])).toBe(scale)
})

test.each([
  ['another system', { isRecoverable: false }, 'none'],
  ['the first crash', {}, 'restart'],
  ['a crash soon after the restart', { lastRestart: 70_000 }, 'tell'],
  ['a crash long after it', { lastRestart: 40_000 }, 'restart'],
  ['a clock that was set back', { lastRestart: 101_000 }, 'restart'],
  ['a second page dying while the program restarts', { isEnding: true, lastRestart: 99_999 }, 'skip'],
])('a dead page: %s', (_case, state, step) => {
  expect(recoveryStep({ isRecoverable: true, isEnding: false, lastRestart: undefined, now: 100_000, ...state })).toBe(
    step,
  )
})

test('the computer is kept awake on mains power only, once, and while the user wants it', () => {
  let isBattery = true
  const holds: string[] = []
  const prevention = new SleepPrevention({
    isOnBattery: () => isBattery,
    keepAwake() {
      holds.push('held')
      return { stop: () => void holds.push('let go') }
    },
  })
  prevention.applyPowerSleepPreventionConfig({ enabled: true })
  expect(holds).toEqual([])
  isBattery = false
  prevention.syncBlockerWithPowerSource()
  expect(prevention.applyPowerSleepPreventionConfig({ enabled: 'no' })).toEqual({ enabled: true })
  expect(holds).toEqual(['held'])
  prevention.applyPowerSleepPreventionConfig({ enabled: false })
  expect(holds).toEqual(['held', 'let go'])
})
