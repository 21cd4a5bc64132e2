import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { setupInAppStart } from './behaviour/in_app_start.ts'
import { loadPageTextEditor, loadRichEditor } from './manager.ts'
import { openEditor, putCaret, saved } from './testing.ts'
import type { NoteEditor } from './types.ts'

afterEach(async () => {
  for (const manager of [await loadRichEditor(), await loadPageTextEditor()]) manager.remove()
  document.body.replaceChildren()
})

test('both builds live in one window and go their own ways', async () => {
  const rich = await openEditor()
  const pageText = await openEditor('pageText')
  rich.setContent('<p>rich</p>')
  pageText.setContent('<p>page</p>')
  window.mceditorFusionJmq?.remove()
  expect(pageText.removed).toBe(true)
  putCaret(rich, 'rich')
  await userEvent.keyboard('er')
  expect(saved(rich)).toBe('<p>richer</p>')
  expect(Object.keys(window).filter((name) => /hugerte|tinymce/i.test(name))).toEqual([])
})

test('content given early is shown once the editor has started, and only the latest', async () => {
  const editor = await openEditor('rich', {
    setup: (early) => {
      early.setContent('<p>old</p>')
      early.setContent('<p>new</p>', { isNoteInit: true })
    },
  })
  await vi.waitFor(() => expect(saved(editor)).toBe('<p>new</p>'))
  expect(window.JSHook?.getIsChanged?.()).toBe(false)
})

test('opening a note is no change and cannot be undone away; typing is', async () => {
  const changes: string[] = []
  const editor = await openEditor('rich', { setup: (one) => one.on('change input', ({ type }) => changes.push(type)) })
  const hook = window.JSHook!
  editor.setContent('<p>first</p>', { isNoteInit: true })
  editor.setContent('<ol><li>a</li></ol><p>second</p>', { isNoteInit: true })
  editor.execCommand('SetNoteId', false, 'n2')
  editor.execCommand('Undo')
  editor.getBody().blur()
  expect([saved(editor), changes, hook.getIsChanged?.(), hook.getNoteId?.()]).toEqual([
    '<ol><li>a</li></ol><p>second</p>',
    [],
    false,
    'n2',
  ])
  putCaret(editor, 'second')
  await userEvent.keyboard('!')
  expect(hook.getIsChanged?.()).toBe(true)
})

test('a picture that is found elsewhere, and the look of the page, are no changes', async () => {
  const editor = await openEditor()
  editor.setContent('<p><img src="file:///a/1.png" data-mce-jmq-id="1.png"></p>', { isNoteInit: true })
  editor.getDoc().querySelector('img')?.setAttribute('src', 'file:///b/1.png')
  editor.execCommand('JmqSetAllEditorStyle', false, { JmqPFontSize: 16 })
  editor.undoManager.add()
  expect([window.JSHook?.getIsChanged?.(), saved(editor)]).toEqual([
    false,
    '<p><img src="file:///a/1.png" data-mce-jmq-id="1.png"></p>',
  ])
})

test('the title is a field of its own; Enter leads into the text', async () => {
  const editor = await openEditor()
  editor.setContent('<p>text</p>', { isNoteInit: true })
  window.JSHook?.setMceTitle?.('名')
  const field = editor.getDoc().querySelector('textarea')!
  field.focus()
  field.setSelectionRange(1, 1)
  await userEvent.keyboard('字{Enter}x')
  // on a busy machine the letter waits until its word has ended
  await expect.poll(() => [window.JSHook?.getMceTitle?.(), saved(editor)]).toEqual(['名字', '<p>xtext</p>'])
  expect(window.JSHook?.getIsChanged?.()).toBe(true)
})

test('undo and redo in the title stay within the note', async () => {
  const editor = await openEditor()
  const field = editor.getDoc().querySelector('textarea')!
  field.focus()
  await userEvent.keyboard('ab')
  window.JSHook?.setMceTitle?.('other')
  await userEvent.keyboard('x{Control>}zzz{/Control}')
  expect(field.value).toBe('other')
  await userEvent.keyboard('{Control>}yyy{/Control}')
  expect(field.value).toBe('otherx')
})

test('the key that leads to the start of a note shows its whole title', async () => {
  const editor = await openEditor()
  window.JSHook?.setMceTitle?.('title')
  editor.setContent(`<p>first</p>${'<p>x</p>'.repeat(100)}<p>last</p>`)
  putCaret(editor, 'last')
  editor.selection.scrollIntoView()
  expect(editor.getWin().scrollY).toBeGreaterThan(0)
  await userEvent.keyboard('{Control>}{Home>}{/Control}{/Home}')
  expect(editor.getWin().scrollY).toBe(0)
})

test('style keys act in any letter case, and like closing the help take no focus', async () => {
  const editor = await openEditor('rich', { extra_ignore_focus_commands: 'JmqSetAllEditorStyle,jmqh1fontsize' })
  const outside = document.body.appendChild(document.createElement('input'))
  outside.focus()
  editor.execCommand('JmqSetAllEditorStyle', false, { JmqPFontSize: 16, JmqLinewidth: '200px' })
  editor.execCommand('jmqH1fontsize', false, 30)
  editor.execCommand('JmqHideHelp')
  const { style } = editor.getBody()
  expect(['--custom-font-size', '--h1-fontsize'].map((name) => style.getPropertyValue(name))).toEqual(['16px', '30px'])
  expect(document.activeElement).toBe(outside)
  // the title stands over the text
  const columns = [editor.getBody(), editor.dom.doc.querySelector('textarea')].map((one) =>
    one?.getBoundingClientRect(),
  )
  expect(columns.map((column) => column?.width)).toEqual([200, 200])
})

test('pictures come by reference, behind a list, and are renamed', async () => {
  const editor = await openEditor()
  editor.setContent('<ol><li>a</li></ol><p>b</p>')
  putCaret(editor, 'a')
  editor.execCommand('jmqUpdateImage', false, { objectName: '1.png', src: 'file:///res/1.png' })
  editor.execCommand('jmqRefreshImage', false, {
    oldObjectName: '1.png',
    objectName: '2.png',
    src: 'file:///res/2.png',
  })
  expect(saved(editor).replace(/ data-id="[^"]*"/g, '')).toBe(
    '<ol><li>a</li></ol><p><img src="file:///res/2.png" data-mce-jmq-id="2.png"></p><p>b</p>',
  )
})

test('a picture takes the place of an empty item', async () => {
  const editor = await openEditor()
  editor.setContent('<ol><li>a</li><li>b</li><li>c</li></ol>')
  putCaret(editor, 'b', 1)
  await userEvent.keyboard('{Backspace}')
  editor.execCommand('jmqUpdateImage', false, { objectName: '1.png', src: 'file:///res/1.png' })
  const html = saved(editor).replace(/ (?:data-|start|src)[^"]*"[^"]*"/g, '')
  expect(html).toBe('<ol><li>a</li></ol><p><img></p><ol><li>c</li></ol>')
})

test('hosts get the note as markdown and give it as such', async () => {
  const editor = await openEditor()
  const html = window.JSHook?.md2Html?.(encodeURIComponent('# 一\n- a\n**b**')) ?? ''
  editor.setContent(html)
  expect(window.JSHook?.getContentMd?.()).toBe('# 一\n- a\n**b**\n')
  const pageText = await openEditor('pageText')
  pageText.setContent('<p>a</p><p><strong>b</strong></p>')
  // The core's types do not know the format.
  expect(pageText.getContent({ format: 'markdown' as 'html' })).toBe('a\n**b**\n')
})

test('nothing in a stored note runs', async () => {
  const editor = await openEditor()
  let runs = 0
  const ran = () => runs++
  Object.assign(window, { ran })
  Object.assign(editor.getWin(), { ran })
  editor.setContent(
    '<p onclick="ran()">a<img src="x:" onerror="ran()"><script>ran()</script><svg onload="ran()"></svg></p>' +
      '<p data-mce-type="code" onfocus="ran()"><a href="javascript:ran()">b</a><iframe srcdoc="<script>parent.ran()</script>"></iframe></p>' +
      '<math><mtext><table><mglyph><style><img src=x onerror="ran()"></style></mglyph></table></mtext></math>',
  )
  await new Promise((done) => setTimeout(done, 100))
  expect(runs).toBe(0)
  expect(editor.getBody().innerHTML).not.toMatch(/ran\(\)/)
})

test('inside WeChat the editor starts though its frame never reports that it has loaded', async () => {
  const swallow = (event: Event) => event.isTrusted && event.stopPropagation()
  document.body.addEventListener('load', swallow, true)
  const editor = await openEditor('pageText', { setup: (one) => setupInAppStart(one as NoteEditor, 'MicroMessenger') })
  document.body.removeEventListener('load', swallow, true)
  editor.setContent('<p>a</p>')
  expect(saved(editor)).toBe('<p>a</p>')
})
