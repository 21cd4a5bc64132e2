/*
 * Checks the WeChat frame in a browser page: that it is isolated from its host, which messages
 * count as a login code, and which redirect address applies when the cloud names none.
 */
import { expect, onTestFinished, test } from 'vitest'
import { makeWidgetFrame, receiveCode, redirectOf } from './wechat_widget.ts'

const redirect = new URL('https://web.example/successPc.action')

test('WeChat draws its code in a frame that cannot touch the page', async () => {
  const frame = makeWidgetFrame(redirect)
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve))
  document.body.append(frame)
  onTestFinished(() => frame.remove())
  await loaded
  // A data: address gives the frame an opaque origin, so the browser withholds its document from
  // the page.
  expect(frame.contentDocument).toBeNull()
})

test('only plain text from the redirect page counts as a code', async () => {
  const frame = document.createElement('iframe')
  document.body.append(frame)
  onTestFinished(() => frame.remove())
  const code = receiveCode(frame, redirect, new AbortController().signal)
  const { origin } = redirect
  // Each message before the last breaks one rule: foreign origin, JSON text, not a string, empty,
  // or said by the frame itself without a wrapped origin. The promise keeps its first value, so
  // ending with code-1 shows that the others were passed over.
  for (const message of [
    { data: 'stranger', origin: 'https://other.example' },
    { data: '{"type":"scanned"}', origin },
    { data: { code: 'wrapped' }, origin },
    { data: '', origin },
    { data: 'ready', origin: 'null', source: frame.contentWindow },
    { data: 'code-1', origin },
  ]) {
    window.dispatchEvent(new MessageEvent<unknown>('message', message))
  }
  expect(await code).toBe('code-1')
})

test('without an address from the cloud the configured one holds', () => {
  expect(redirectOf(undefined).pathname).toBe('/tavik-webserver/successPc.action')
})
