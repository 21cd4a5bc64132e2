import { expect, test } from 'vitest'
import { cutFrames, toPcm } from './audio_capture.ts'
import { assembleDictationTranscript, mergeDictationTranscript } from './transcript.ts'

const result = (sn: number | undefined, text: string, rg?: readonly number[]) => ({
  sn,
  ws: Array.from(text, (w) => ({ cw: [{ w }, { w: '错' }] })),
  ...(rg && { pgs: 'rpl', rg }),
})

test('a segment takes the place of those that it corrects', () => {
  const segments = new Map<number, string>()
  const hear = (...given: Parameters<typeof result>) => assembleDictationTranscript(segments, result(...given))
  expect(hear(1, '明天')).toBe('明天')
  expect(hear(2, '上五')).toBe('明天上五')
  expect(hear(3, '去桥')).toBe('明天上五去桥')
  expect(hear(4, '上午', [3, 2])).toBe('明天上午')
  expect(hear(undefined, '见')).toBe('明天上午见')
  expect(hear(5, '', [1, 4])).toBe('')
})

test.each([
  ['会议纪要', '', '今天', '会议纪要\n今天'],
  ['会议纪要\n今天', '今天', '今天下午', '会议纪要\n今天下午'],
  ['记：明天上五', '明天上五', '明天上午见', '记：明天上午见'],
  ['今天，改过', '今天', '今天下午', '今天，改过下午'],
  ['今天，改过', '今天', '明天', '今天，改过\n明天'],
  ['今天', '今天', ' 今天 ', '今天'],
])('%j after %j, now %j, becomes %j', (draft, previous, next, merged) => {
  const { replaced, text } = mergeDictationTranscript(draft, previous, next) ?? { replaced: 0, text: '' }
  expect(draft.slice(0, draft.length - replaced) + text).toBe(merged)
})

test('sound of any rate leaves in whole frames, and loud sound is not turned over', () => {
  const pcm = toPcm(new Float32Array(4096).fill(1.5), 48_000)
  expect([pcm.length, pcm[0], toPcm(new Float32Array([-2]), 16_000)[0]]).toEqual([1365, 32_767, -32_768])
  const { frames, rest } = cutFrames(new Int16Array(1200), pcm)
  expect([frames.map((frame) => frame.length), rest.length]).toEqual([[1280, 1280], 5])
})
