import { expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { openMessageFileWithSystem } from './open_file.ts'

test('a file that would run is only shown in its folder', async () => {
  const opened: string[] = []
  fakeBridge.answer('bridge:openPath', (path) => {
    opened.push(path)
    return ''
  })
  const programs = ['/a/报告.exe', '/a/报告.exe.', '/a/console.msc', '/a/mail.inetloc']
  for (const path of [...programs, '/a/报告.docx']) await openMessageFileWithSystem(path)
  expect([fakeBridge.sentOn('bridge:show-item-in-folder'), opened]).toEqual([programs, ['/a/报告.docx']])
})
