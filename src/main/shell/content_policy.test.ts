/** Markup that has slipped into a page uncleaned. */
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Shell } from './shell.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'policy-'))
const RUN = 'top.ran.push(1)'
const FILES = {
  'pages/page.html': '<!doctype html><script src="own.js"></script><body>',
  'pages/wider.html': '<!doctype html><script src="own.js"></script><body>',
  'pages/own.js': 'window.ran = []',
  'pages/inline.html': `<script>${RUN}</script>`,
  'pages-of-a-book/a.js': RUN,
  'pages-of-a-book/a.html': `<script>${RUN}</script>`,
  'pages-of-a-book/a.svg': `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><script>${RUN}</script></svg>`,
}
const BOOK = `file://${folder}/pages-of-a-book`
let shell: Shell

beforeAll(async () => {
  for (const name of ['pages', 'pages-of-a-book']) mkdirSync(join(folder, name))
  for (const [name, text] of Object.entries(FILES)) writeFileSync(join(folder, name), text)
  shell = await Shell.start({
    profile: join(folder, 'profile'),
    pages: join(folder, 'pages'),
    policies: { 'wider.html': { 'script-src': ['blob:'] } },
    headless: true,
  })
})

afterAll(async () => {
  await shell?.quit()
  await removeFolder(folder)
})

async function open(page: string) {
  const window = await shell.open({ page })
  if (window.loading) await once(window, 'did-finish-load')
  return window
}

test.each([
  ['a handler', `<img src=x onerror="${RUN}">`],
  ['a script address', `<iframe src="javascript:${RUN}"></iframe>`],
  ['a file in a frame', `<iframe src="${BOOK}/a.html"></iframe>`],
  ['a file in a frame in a frame', `<iframe srcdoc="<iframe src='${BOOK}/a.svg'></iframe>"></iframe>`],
  ['a file as a script', `<iframe srcdoc="<script src='${BOOK}/a.js'></script>"></iframe>`],
  ['a file as a module', `<iframe srcdoc="<script type=module src='../pages-of-a-book/a.js'></script>"></iframe>`],
  ['an escaped way out', `<iframe srcdoc="<script src='..%2Fpages-of-a-book/a.js'></script>"></iframe>`],
  ['an own page in a frame', '<iframe src="inline.html"></iframe>'],
  ['an SVG object', `<object data="${BOOK}/a.svg"></object>`],
  ['an embedded SVG', `<embed src="${BOOK}/a.svg">`],
])('%s does not run, and is reported', async (_case, html) => {
  const window = await open('page.html')
  const errors: string[] = []
  window.on('page-error', (text) => errors.push(text))
  await window.evaluate(`document.body.innerHTML = ${JSON.stringify(html)}`)
  await expect.poll(() => errors.join()).toMatch(/Content Security Policy|no file of the program/)
  expect(await window.evaluate('ran')).toEqual([])
  window.destroy()
})

test.each([
  ['page.html', 'error'],
  ['wider.html#/route', 'load'],
])('what the table adds holds for its page only, and local pictures show: %s', async (page, outcome) => {
  const window = await open(page)
  const outcomes =
    await window.evaluate(`Promise.all([['script', URL.createObjectURL(new Blob([]))], ['img', '${BOOK}/a.svg']]
    .map(([tag, src]) => new Promise((resolve) => {
      const end = ({ type }) => resolve(type)
      document.body.append(Object.assign(document.createElement(tag), { src, onload: end, onerror: end }))
    })))`)
  expect(outcomes).toEqual([outcome, 'load'])
  window.destroy()
})
