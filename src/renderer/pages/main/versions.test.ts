import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { theEditor } from '../../notes/editor_host/editor_instance.ts'
import { flushDrafts } from '../../notes/open/drafts.ts'
import { updateOpenNote } from '../../notes/open/open_note_value.ts'
import { doRefreshCurrentInfo } from '../../notes/open/remote_changes.ts'
import { closeNoteAndGoHome, noteListState } from '../../notes/state/note_list_state.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { closeMainWindow } from './testing.ts'
import { openText, openWithNotes, textNote, textOf, typeText } from './testing_editor.ts'

afterEach(async () => {
  await closeNoteAndGoHome()
  await flushDrafts()
  closeMainWindow()
})

const OLD = { title: '名a', html: '<p>〔a〕从前</p>', extContent: '{}' }
const calls = (route: string) => fakeBridge.coreCalls.filter((call) => call.route === route).map((call) => call.params)
const shownText = () => theEditor()?.getBody().textContent
const button = (name: string) => page.getByRole('button', { name, exact: true }).last()

/** Note "a" is open; it has a damaged version 2 and a good version 1. */
async function openWithVersions() {
  const store = await openWithNotes([textNote('a'), textNote('b')])
  const gate = { opened: Promise.resolve() }
  const version = { createdAt: 5, reason: 'timer', contentHash: '', versionNumber: 9 } as const
  fakeBridge.onCore('/note-history/capture', () => ({ created: false as const, reusedVersionId: 'v1' }))
  fakeBridge.onCore('/note-history/list', () => [
    { ...version, versionId: 'v2', readable: false },
    { ...version, versionId: 'v1', readable: true },
  ])
  fakeBridge.onCore('/note-history/read', () => ({
    payload: OLD,
    extContentChanged: false,
    comparisonStatus: 'initial' as const,
  }))
  fakeBridge.onCore('/note-history/restore', async ({ noteId }) => {
    await gate.opened
    store.texts.set(noteId, OLD)
    return { changed: true, payload: OLD }
  })
  fakeBridge.onCore('/note-history/create-rich-note', async () => {
    await gate.opened
    return textNote('b')
  })
  await openText('a')
  return { store, gate }
}

async function choose(version: string) {
  await button('更多').click()
  await page.getByRole('menuitem', { name: '历史版本' }).click()
  await page.getByText(version, { exact: true }).click()
}

async function restore() {
  await choose('版本1')
  await button('恢复').click()
  await confirm()
}

const confirm = () => page.elementLocator(document.querySelector('.el-message-box .el-button--primary')!).click()

test('leaving makes versions of an edited note only: as it was loaded, and as it is', async () => {
  await openWithVersions()
  await openText('b')
  typeText('新')
  await openText('a')
  const captured = () =>
    calls('/note-history/capture').map(({ noteId, payloadJson }) => {
      return [noteId, textOf(JSON.parse(String(payloadJson)).html)]
    })
  await expect.poll(captured).toEqual([
    ['b', '〔b〕'],
    ['b', '〔b〕新'],
  ])
})

test('a text that was written over by mistake is a version, also when its note is left at once', async () => {
  await openWithVersions()
  const words = '四段'.repeat(100)
  typeText(words)
  await expect.poll(() => textOf(String(noteListState.currentNoteDetail?.html))).toBe(`〔a〕${words}`)
  theEditor()?.execCommand('SelectAll')
  theEditor()?.getDoc().execCommand('insertText', false, '糟')
  await openText('b')
  const captured = () =>
    calls('/note-history/capture').map(({ payloadJson }) => textOf(JSON.parse(String(payloadJson)).html))
  await expect.poll(captured).toEqual(['〔a〕', `〔a〕${words}`, '糟'])
})

test('a restored version is shown and stays, and what stood there goes to the core', async () => {
  const { store } = await openWithVersions()
  typeText('现在')
  await restore()
  await expect.poll(shownText).toBe('〔a〕从前')
  await expect.poll(() => theEditor()?.getBody().matches(':focus')).toBe(true)
  await openText('b')
  await flushDrafts()
  expect(store.texts.get('a')).toEqual(OLD)
  expect(calls('/note-history/restore')[0]?.['currentPayloadJson']).toContain('现在')
})

test('no restore while a refused save would later undo it', async () => {
  const { store } = await openWithVersions()
  store.refuses = () => true
  typeText('现在')
  await restore()
  await expect.element(page.getByText('当前修改还没有保存，暂时不能恢复')).toBeVisible()
  expect(calls('/note-history/restore')).toEqual([])
  store.refuses = () => false
})

test('a late restore leaves the note that was opened meanwhile alone', async () => {
  const { store, gate } = await openWithVersions()
  const { promise, resolve } = Promise.withResolvers<void>()
  gate.opened = promise
  await restore()
  await expect.poll(() => calls('/note-history/restore').length).toBe(1)
  await openText('b')
  typeText('别的')
  resolve()
  await expect.poll(() => store.texts.get('a')).toEqual(OLD)
  await expect.poll(() => textOf(store.texts.get('b')?.html)).toBe('〔b〕别的')
  expect([shownText(), document.querySelector('.history-dialog')]).toEqual(['〔b〕别的', null])
})

test('the versions stay open when another device writes; a restore that was being confirmed then says so', async () => {
  const { store } = await openWithVersions()
  await choose('版本1')
  await button('恢复').click()
  store.texts.set('a', { html: '<p>〔a〕别处写的</p>', revision: 'm1' })
  await doRefreshCurrentInfo()
  await confirm()
  await expect.element(page.getByText('笔记内容已更新，请重新选择历史版本')).toBeVisible()
  expect(calls('/note-history/restore')).toEqual([])
  await button('恢复').click()
  await confirm()
  await expect.poll(shownText).toBe('〔a〕从前')
})

test('a damaged version says so; a double click makes one note; a lock closes the dialog', async () => {
  const { gate } = await openWithVersions()
  const { promise, resolve } = Promise.withResolvers<void>()
  gate.opened = promise
  await choose('版本2')
  await expect.element(page.getByText('该版本已损坏，无法预览或恢复')).toBeVisible()
  await expect.element(button('恢复')).not.toBeInTheDocument()
  updateOpenNote({ isLocked: true })
  await expect.element(page.getByText('历史版本对比')).not.toBeInTheDocument()
  await expect.element(button('分享')).not.toBeInTheDocument()
  updateOpenNote({ isLocked: false })
  await choose('版本1')
  await userEvent.dblClick(button('创建新笔记'))
  resolve()
  await expect.poll(shownText).toBe('〔b〕')
  expect(calls('/note-history/create-rich-note')).toMatchObject([{ versionId: 'v1', displayVersionNumber: '1' }])
})

test('a link is asked for with the edits stored, and forgotten on closing; a failure is told', async () => {
  const { store } = await openWithVersions()
  fakeBridge.onCore('/sync/shareNote', () => ({ code: 500, msg: 'Timeout' }))
  await button('分享').click()
  await button('获取').click()
  await expect.element(page.getByText('网络异常，请检查网络连接')).toBeVisible()
  fakeBridge.onCore('/sync/shareNote', () => ({ previewUrl: `https://s/${textOf(store.texts.get('a')?.html)}` }))
  typeText('新')
  await button('获取').click()
  await expect.element(button('https://s/〔a〕新')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await button('分享').click()
  await expect.element(button('获取')).toBeVisible()
})

test('in a conflict, the text on screen is shared and exported, not that of the other device', async () => {
  await openWithNotes([textNote('a'), textNote('copy')])
  await openText('a')
  fakeBridge.onCore('/sync/shareNote', () => ({ previewUrl: 'https://s/copy' }))
  fakeBridge.raiseCore('sync_clash', { ...textNote('copy'), oldNoteId: 'a' })
  await button('分享').click()
  await button('获取').click()
  await expect.element(button('https://s/copy')).toBeVisible()
  expect(calls('/sync/shareNote')).toMatchObject([{ noteId: 'copy' }])
  await page.getByRole('tab', { name: '导出为' }).click()
  await page.getByRole('button', { name: 'Word' }).click()
  await expect.poll(() => fakeBridge.sentOn('new_window')).toMatchObject([{ name: 'export', id: 'copy' }])
})
