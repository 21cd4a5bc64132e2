/** Somebody writes Chinese with a real input method: unlike made-up events, it ends a word when the caret moves. */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { type RunningCloud, startCloud } from '../../dev/cloud/cloud.ts'
import { type InputMethod, startInputMethod } from '../../dev/drive/input_method.ts'
import { startVirtualDesktop, type VirtualDesktop } from '../../dev/drive/virtual_desktop.ts'
import { hasPrograms } from './shell/test_programs.ts'
import { ProgramProcess } from './testing/program_process.ts'
import { signIn } from './testing/sign_in.ts'

const isPossible = process.platform === 'linux' && hasPrograms('Xvfb', 'openbox', 'xdotool', 'dbus-daemon', 'fcitx5')
/** Between two keys, as somebody types who is used to it. */
const KEY_MS = '60'

describe.skipIf(!isPossible)('with a Chinese input method', () => {
  let cloud: RunningCloud
  let desktop: VirtualDesktop
  let method: InputMethod
  let program: ProgramProcess

  beforeAll(async () => {
    cloud = await startCloud()
    desktop = await startVirtualDesktop()
    program = new ProgramProcess(cloud.url)
    method = await startInputMethod(desktop.display, program.folders.appData)
    const variables = { ...method.variables, DISPLAY: desktop.display, STRIVO_HEADLESS: undefined }
    for (const [name, value] of Object.entries(variables)) program.setVariable(name, value)
    program.start()
    const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
    await signIn(program, cloud, userId)
  })
  afterAll(async () => {
    await program?.remove()
    method?.close()
    desktop?.close()
    await cloud?.close()
  })

  /** Words are typed, and what has a "+" or is named like a key is pressed. */
  async function type(...steps: readonly string[]): Promise<void> {
    for (const step of steps) {
      const isKey = /^(?:ctrl\+.|[A-Z]\w+|space)$/.test(step)
      const args = isKey ? ['key', step] : ['type', '--delay', KEY_MS, step]
      await promisify(execFile)('xdotool', args, { env: { ...process.env, DISPLAY: desktop.display } })
    }
  }

  const inEditor = (expression: string) =>
    program.evaluate('main', `((editor) => ${expression})(window.mceditorJmq?.get('editor'))`)
  const title = () => inEditor(`editor?.getDoc()?.querySelector('#vizevid-title')?.value`)
  /** The lines of the text. */
  const text = () => inEditor(`editor?.getBody().innerText.replaceAll('\\uFEFF', '').split(/\\s+/).join('|')`)
  const paste = (field: string, words: string) =>
    inEditor(`(window.copied = new DataTransfer(), window.copied.setData('text/plain', '${words}'),
      editor.getDoc().querySelector('${field}').dispatchEvent(
        new ClipboardEvent('paste', { clipboardData: window.copied, cancelable: true })), 1)`)

  test('every word of a note is whole', async () => {
    const news = `[...document.querySelectorAll('.el-dialog button')].find((one) => one.innerText === '我知道了')`
    await expect.poll(() => program.evaluate('main', `(${news}?.click(), !!${news})`)).toBe(true)
    await expect.poll(() => program.evaluate('main', `!${news}?.checkVisibility() && document.hasFocus()`)).toBe(true)
    await type('ctrl+n')
    await expect.poll(() => method.isActive()).toBe(true)
    await type('biaoti', 'space')
    await expect.poll(title).toBe('标题')
    await type('shouji')
    await expect.poll(title).toBe('标题shou ji')
    await paste('#vizevid-title', '贴上\\n两行')
    await type('space', 'Return')
    await expect.poll(title).toBe('标题手机贴上 两行')
    const listed = () => program.evaluate('main', `document.querySelector('.g-list-item')?.parentElement?.innerText`)
    await expect.poll(listed).toContain('标题手机贴上 两行')
    await expect.poll(() => inEditor('editor.hasFocus()')).toBe(true)

    // the page takes shortcuts and Enter late, when the next word has begun already
    const slow = `({ keyCode }) => { for (const end = performance.now() + 250; keyCode !== 229 && performance.now() < end; ); }`
    await inEditor(`editor.getWin().addEventListener('keydown', (window.slow = ${slow}), true)`)
    // the line after one that ends in bold; a shortcut inside a word
    await type('qianmian', 'space', 'ctrl+b', 'jiacu', 'space', 'Return', 'xiayihang', 'space', 'Return')
    await type('xiayi', 'ctrl+i', 'hang', 'space', 'xieti', 'space')
    await expect.poll(text).toBe('前面加粗|下一行|下一行斜体')
    expect(
      await inEditor(`editor.dom.select('strong,em').map((one) => one.textContent.replace('\\uFEFF', '')).join()`),
    ).toBe('加粗,斜体')
    // the letters of the next title, and of its text, are on their way when the focus could move there
    await type('ctrl+n', 'dierge', 'space', 'Return', 'neirong', 'space')
    await expect.poll(title).toBe('第二个')
    await expect.poll(text).toBe('内容')
    await inEditor(`editor.getWin().removeEventListener('keydown', window.slow, true)`)

    // what is pasted inside a word stands behind it
    await type('Return', 'qianmian')
    await expect.poll(() => inEditor('editor.composing')).toBe(true)
    await paste('body', '贴上')
    await type('space')
    await expect.poll(text).toBe('内容|前面贴上')

    await inEditor(`(editor.setContent('<table><tbody><tr><td>格</td></tr></tbody></table>'),
      editor.selection.setCursorLocation(editor.getBody(), 0), 1)`)
    await type('xiayihang', 'space')
    await expect.poll(text).toBe('下一行|格')

    // the next new note comes while the title of the first is being composed
    await type('ctrl+n', 'diyige', 'ctrl+n')
    await expect.poll(listed).toContain('di yi ge')

    // in English, while the new note is still being opened
    await type('Shift_L', 'ctrl+n', 'meeting notes')
    await expect.poll(title).toBe('meeting notes')
  })
})
