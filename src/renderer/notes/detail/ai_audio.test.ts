import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { createApp, h, ref } from 'vue'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import AiAudio from './ai_audio.vue'
import { markRangesBackground, timeText } from './use_audio.ts'

test('times have hours only when there are some', () => {
  expect([65.9, 3725, 36_000].map(timeText)).toEqual(['01:05', '1:02:05', '10:00:00'])
})

test('marked ranges are sorted and clamped; empty ones are dropped', () => {
  const ranges = [
    { bg: 8000, ed: 99_000 },
    { bg: 5000, ed: 3000 },
    { bg: 1000, ed: 2000 },
  ]
  expect(markRangesBackground(ranges, 10).match(/\d+% \d+%/g)).toEqual(['10% 20%', '80% 100%'])
  expect(markRangesBackground(ranges, 0)).toBe('transparent')
})

test('one recording plays at a time, and a damaged one only reports its error', async () => {
  const errors: string[] = []
  const urls = [silence(60), silence(60), 'data:audio/ogg,broken']
  const players = () => urls.map((url) => h(AiAudio, { url, onError: () => errors.push(url) }))
  const app = createApp(players).use(svgIconPlugin)
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())
  const playing = () => [...document.querySelectorAll('audio')].map((audio) => !audio.paused)
  const press = (place: number) => page.elementLocator(document.querySelectorAll('.ai-audio__play')[place]!).click()
  await press(0)
  await expect.poll(playing).toEqual([true, false, false])
  await press(1)
  await expect.poll(playing).toEqual([false, true, false])
  await expect.poll(() => errors).toEqual([urls[2]])
})

test('who listens to a recording that has grown goes on where he was', async () => {
  const [url, isDownloading] = [silence(60), ref(false)]
  const player = () => h(AiAudio, { url, isDownloading: isDownloading.value })
  const app = createApp(player).use(svgIconPlugin)
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())
  await page.getByRole('slider').fill('20')
  isDownloading.value = true
  await expect.element(page.getByRole('status')).toBeVisible()
  isDownloading.value = false
  await expect.poll(() => document.querySelector('audio')?.currentTime).toBe(20)
  await expect.element(page.getByText('00:20 / 01:00')).toBeVisible()
})

test('a recording plays on where it was when its file lies elsewhere now; another one begins anew', async () => {
  const sound = silence(60)
  const [url, isDownloading] = [ref(`${sound}#a/sound`), ref(false)]
  const player = () => h(AiAudio, { url: url.value, isDownloading: isDownloading.value })
  const app = createApp(player).use(svgIconPlugin)
  app.mount(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => app.unmount())
  await page.getByRole('slider').fill('20')
  await page.getByRole('button', { name: '播放' }).click()
  await expect.element(page.getByRole('button', { name: '暂停' })).toBeVisible()
  url.value = `${sound}#copy/sound`
  isDownloading.value = true
  await expect.element(page.getByRole('status')).toBeVisible()
  isDownloading.value = false
  const audio = () => document.querySelector('audio')
  await expect.poll(() => audio()?.src.includes('copy') && !audio()?.paused && audio()?.currentTime).toBeGreaterThan(20)
  url.value = `${sound}#b/other`
  await expect.element(page.getByText('00:00 / 01:00')).toBeVisible()
})

/** A WAV file: 8 bits, one channel, 8,000 samples a second. */
function silence(seconds: number): string {
  const size = seconds * 8000
  const format = Uint32Array.of(16, 0x1_0001, 8000, 8000, 0x8_0001)
  const samples = new Uint8Array(size).fill(128)
  return URL.createObjectURL(
    new Blob(['RIFF', Uint32Array.of(size + 36), 'WAVEfmt ', format, 'data', Uint32Array.of(size), samples]),
  )
}
