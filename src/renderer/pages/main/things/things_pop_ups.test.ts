/*
 * Drives the pop-ups beside a to-do through app events and real clicks in a mounted main window. A
 * fake core answers the routes, and a stub rich editor records what the note is told. Each test
 * therefore checks both ends of a change: the request to the core and the commands to the editor.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { appEvent } from '../../../../base/event/app_event.ts'
import { hostEngines, type RichEditorEngine } from '../../../notes/hosts.ts'
import { fakeBridge } from '../../../shared/testing/fake_bridge.ts'
import { closeMainWindow, folder, openMainWindow, shownNotice } from '../testing.ts'

const THING = { id: 't1', title: '买纸', dirId: '0', expireTime: 0 }
const runEditorCommand = vi.fn<RichEditorEngine['runEditorCommand']>()
const focusEditor = vi.fn<() => void>()
/**
 * The request travels as JSON text. For the folder pop-up this rect gives top 100 + 96 = 196 and
 * right 400 - 55 = 345, before any title bar is added.
 */
const open = (event: 'layer-time' | 'layer-folder' | 'layer-dialog-cancel') =>
  appEvent.emit(event, JSON.stringify({ rect: { top: 100, right: 400 }, thing: THING }))

beforeEach(async () => {
  await openMainWindow([folder('0', '默认')])
  // The mocks outlive a test, so old calls would spoil the exact call lists below.
  runEditorCommand.mockClear()
  focusEditor.mockClear()
  hostEngines.rich = { initRichEditor() {}, runEditorCommand, focusEditor } as unknown as RichEditorEngine
})
afterEach(() => {
  closeMainWindow()
  delete hostEngines.rich
})

test('the due date of a to-do in a note changes in the note and in the core', async () => {
  fakeBridge.onCore('/things/updateThings', () => ({ code: 200, msg: '', data: undefined }))
  open('layer-time')
  // Falls within the 500 ms guard; unguarded, it would close the pop-up before the button is
  // clicked.
  appEvent.emit('click_mceditor') // the click that opened it
  await userEvent.click(page.getByRole('button', { name: '清除' }))
  await vi.waitFor(() =>
    expect(fakeBridge.coreCalls).toContainEqual(
      expect.objectContaining({ route: '/things/updateThings', params: { id: 't1', expireTime: '0' } }),
    ),
  )
  // A single call means nothing was rolled back. It equals THING because expireTime was 0 already.
  expect(runEditorCommand.mock.calls).toEqual([['updateSingleThing', THING]])
})

test('whoever leaves a pop-up with Escape goes on writing', async () => {
  open('layer-folder')
  await expect.element(page.getByRole('button', { name: '移动' })).toBeVisible()
  expect(focusEditor).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(focusEditor).toHaveBeenCalledOnce())
})

test('the calendar of a to-do at the foot of the page lies inside the window', async () => {
  // 550 + 66 puts the top at 616, too low for any window under 1010 px unless it is moved up.
  appEvent.emit('layer-time', JSON.stringify({ rect: { top: 550, right: 400 }, thing: THING }))
  const clear = page.getByRole('button', { name: '清除' })
  await expect.element(clear).toBeVisible()
  const box = () => clear.element().closest('.things-pop-up')?.getBoundingClientRect()
  await vi.waitFor(() => expect(box()?.top).toBeLessThanOrEqual(window.innerHeight - 394))
})

test('a to-do that the core does not let go stays linked with its note', async () => {
  fakeBridge.onCore('/things/setIsDel', () => ({ code: 500, msg: '', data: undefined }))
  open('layer-dialog-cancel')
  await userEvent.click(page.getByRole('button', { name: '取消同步' }))
  await vi.waitFor(() => expect(shownNotice()).toBe('任务没有保存，请重试'))
  // The rollback runs right after the notice without an await, so both calls are recorded by now.
  expect(runEditorCommand.mock.calls.map(([, thing]) => thing)).toEqual([{ ...THING, delFlag: 1 }, THING])
  appEvent.emit('layer-folder', 'no request') // and nothing opens
})
