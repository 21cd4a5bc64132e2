/*
 * Mounts the mirror page in a browser against a fake bridge and checks what the user sees and what
 * is sent back to the notebook. A cast begins with `startCast`, after which the page asks for
 * pictures by number; a request hangs until `show` answers it with a JPEG of the wanted size.
 * Because the window is set to 1000 by 800 before each test, the expected places can be worked out
 * by hand. The last test leaves the page aside and renders `PcmOutput` in an offline audio
 * context.
 */
import { type App, createApp } from 'vue'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { PICTURE_HEADER } from '../../../base/mirror.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import '../../shared/theme/tokens.css'
import MirrorPage from './app.vue'
import { PcmOutput } from './pcm_output.ts'

const STREAM = 'http://mirror.test'
let app: App
/** What the page waits for: the picture after none, after the first one and so on. */
let waiting: PromiseWithResolvers<Response>[]
/**
 * Counts the pictures handed out, and is also the index in `waiting` of the request to answer
 * next.
 */
let shown: number

beforeEach(async () => {
  fakeBridge.reset()
  const address = (text: string, family: string, internal = false) => ({
    address: text,
    family,
    internal,
    netmask: '',
    mac: '',
    cidr: null,
  })
  fakeBridge.answer('bridge:networkInterfaces', () => ({
    lo: [address('127.0.0.1', 'IPv4', true)],
    wlan0: [address('fe80::1', 'IPv6'), address('192.168.1.26', 'IPv4')],
  }))
  shown = 0
  // Nine open requests, numbered 0 to 8, are the most that a test can answer with `show`.
  waiting = Array.from({ length: 9 }, () => Promise.withResolvers())
  for (const [after, { promise }] of waiting.entries()) {
    fakeBridge.onCloud(`${STREAM}/1/picture/${after}`, () => promise)
  }
  await page.viewport(1000, 800)
  document.body.innerHTML = '<div id="app"></div>'
  app = createApp(MirrorPage)
  app.mount('#app')
})
afterEach(() => app.unmount())

const startCast = () => fakeBridge.raise('mirror-state', { cast: 1, stream: STREAM })

async function show(width: number, height: number): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')?.fillRect(0, 0, width, height)
  const picture = await canvas.convertToBlob({ type: 'image/jpeg' })
  // The header names the picture that is being sent, and the page puts that number into its next
  // request: the answer to `/picture/0` says 1, so `/picture/1` is asked for next.
  const headers = { [PICTURE_HEADER]: String(shown + 1) }
  waiting[shown++]?.resolve(new Response(picture, { headers }))
  return picture.bytes()
}

/**
 * The pointer's canvas lies second, after the one with the picture. Until both exist the body
 * stands in, so that a poll can measure something and try again.
 */
const surface = () => document.querySelectorAll('canvas')[1] ?? document.body
/** Left edge, width and height of the notebook's screen. */
const place = () => {
  const { left, width, height } = surface().getBoundingClientRect()
  return [left, width, height].map(Math.round)
}

test('the window says how to be found until a cast begins, and again after it', async () => {
  await expect.element(page.getByText('本机IP地址：192.168.1.26')).toBeVisible()
  startCast()
  await expect.element(page.getByText('截屏')).toBeVisible()
  fakeBridge.raise('mirror-state', { cast: 0, stream: STREAM })
  await expect.element(page.getByText('等待连接...')).toBeVisible()
})

test('the whole screen shows or fills the width, and follows a turned notebook', async () => {
  startCast()
  await show(1404, 1872)
  // The height limits the scale: 800 / 1872 is about 0.427, so 1404 becomes 600, and the 400 left
  // over is split into 200 on each side.
  await expect.poll(place).toEqual([200, 600, 800])
  await userEvent.keyboard(' ')
  // Now the width alone sets the scale: 1872 * 1000 / 1404 is about 1333, taller than the window.
  await expect.poll(place).toEqual([0, 1000, 1333])
  await show(1872, 1404)
  // The width went from 1404 to 1872, more than the 100 pixels that are tolerated, so the view
  // takes the new size: 1404 * 1000 / 1872 is 750.
  await expect.poll(place).toEqual([0, 1000, 750])
  await userEvent.keyboard('{Escape}')
  await page.viewport(936, 800)
  await expect.poll(place).toEqual([0, 936, 702])
})

test('strokes arrive in the pixels of the notebook, and only while a button is down', async () => {
  startCast()
  await show(1200, 1600)
  // Waiting for this layout fixes the scale at 0.5, so a point on the surface has doubled
  // coordinates on the notebook: (100, 200) is sent as (200, 400).
  await expect.poll(place).toEqual([200, 600, 800])
  await userEvent.hover(surface(), { position: { x: 10, y: 10 } })
  expect(fakeBridge.sentOn('mirror-touch')).toEqual([])
  const way = { sourcePosition: { x: 100, y: 200 }, targetPosition: { x: 300, y: 400 } }
  await userEvent.dragAndDrop(surface(), surface(), way)
  const touches = fakeBridge.sentOn('mirror-touch')
  expect(touches[0]).toEqual({ x: 200, y: 400, evt: 0 })
  // How many moves the browser reports in between is not fixed, so the test only wants the end
  // point to be among them.
  expect(touches.slice(1, -1)).toContainEqual({ x: 600, y: 800, evt: 2 })
  expect(touches.at(-1)).toEqual({ x: 600, y: 800, evt: 1 })
  await userEvent.hover(page.getByText('截屏'))
  // Leaving the surface sends a touch without `evt`, which sets it apart from a press, a move or a
  // release.
  await expect.poll(() => fakeBridge.sentOn('mirror-touch').at(-1)).toEqual({ x: 0, y: 0 })
})

test('the enlarged screen scrolls to a pen that was lifted out of sight, unless it was in sight just now', async () => {
  startCast()
  await show(1000, 4000)
  await expect.poll(place).toEqual([400, 200, 800])
  await userEvent.keyboard(' ')
  // At this width the scale is exactly 1, so the `y` of the pen events below equals page pixels.
  await expect.poll(place).toEqual([0, 1000, 4000])
  const scrolled = () => document.querySelector('.mirroring__content')?.scrollTop
  // Only the timeouts are faked; animation frames stay real, as the scrolling runs on them.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  fakeBridge.raise('mirror-pen', { y: 400, action: 2 })
  fakeBridge.raise('mirror-pen', { y: 3000, action: 1 })
  vi.advanceTimersByTime(3000)
  // The three seconds are over, but action 2 is no lift, so the page still has to stay where it
  // is.
  fakeBridge.raise('mirror-pen', { y: 2000, action: 2 })
  vi.useRealTimers()
  await new Promise(requestAnimationFrame)
  expect(scrolled()).toBe(0)
  fakeBridge.raise('mirror-pen', { y: 2000, action: 1 })
  // The line is brought to the middle of the window: 2000 - 800 / 2.
  await expect.poll(scrolled).toBe(1600)
})

test('a capture is the file that the notebook has sent, and a failed one is told', async () => {
  const saved: Uint8Array[] = []
  // `push` returns the new length, so the first picture kept becomes 1.jpg. The click before any
  // picture has come must therefore save nothing.
  fakeBridge.answer('mirror-save-picture', (picture) => `/home/user/Desktop/${saved.push(picture)}.jpg`)
  startCast()
  await userEvent.click(page.getByText('截屏')) // nothing has come yet
  const picture = await show(300, 400)
  await expect.poll(place).toEqual([200, 600, 800])
  await userEvent.click(page.getByText('截屏'))
  await expect.element(page.getByText('图片已保存：/home/user/Desktop/1.jpg')).toBeVisible()
  expect(saved).toEqual([picture])
  fakeBridge.answer('mirror-save-picture', () => Promise.reject(new Error('disk full')))
  await userEvent.click(page.getByText('截屏'))
  await expect.element(page.getByText('图片保存失败')).toBeVisible()
})

test('sound plays 40 ms after it comes, with samples that are cut anywhere, and never lags far behind', async () => {
  const rate = 16_000
  const context = new OfflineAudioContext(1, rate, rate)
  const output = new PcmOutput(context)
  // Planned from 0.04 s to 5.04 s, beyond the four seconds allowed, so the next write drops it all
  // and starts again at 0.04 s.
  output.write(new Uint8Array(5 * rate * 2).fill(0x10)) // five seconds at once
  const samples = new Uint8Array(new Int16Array([-32_768, 0, 32_767]).buffer)
  // Three bytes are one sample and a half; the odd byte has to wait for the next write.
  output.write(samples.subarray(0, 3))
  output.write(samples.subarray(3))
  const heard = (await context.startRendering()).getChannelData(0)
  // 0.04 s at 16,000 samples a second is place 640, which is the third value here. The silence
  // before it shows that the five seconds were dropped.
  expect([...heard.subarray(638, 644)]).toEqual([0, 0, -1, 0, 1, 0])
})
