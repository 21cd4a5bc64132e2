import { beforeEach, expect, test } from 'vitest'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import { getEditorStyle, getEditorStyleSettings, setEditorStyleSetting } from './editor_styles.ts'

beforeEach(() => fakeBridge.reset())

test('a style keeps only what differs from its preset, and other windows hear of each change', () => {
  expect(getEditorStyle()).toBe('2')
  localStorage.setItem('editorOfficialSetting', '{"JmqMargin":3,"JmqTextindent":2}')
  setEditorStyleSetting('1', 'JmqPFontSize', 20)
  expect(getEditorStyleSettings('1')).toMatchObject({ JmqPFontSize: 20, JmqTextindent: 2, JmqH1FontSize: 26 })
  setEditorStyleSetting('1', 'JmqPFontSize', 16)
  expect(JSON.parse(localStorage.getItem('editorOfficialSetting') ?? '')).toEqual({ JmqTextindent: 2 })
  expect(fakeBridge.sentOn('notify_main')).toEqual([
    { event: 'set-mceBase_style', data: { style: '1', cmd: 'JmqPFontSize', value: 20 } },
    { event: 'set-mceBase_style', data: { style: '1', cmd: 'JmqPFontSize', value: 16 } },
  ])
})
