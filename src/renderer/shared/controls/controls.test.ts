import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { type Component, createApp, h, nextTick, reactive, ref } from 'vue'
import { ElPopover } from 'element-plus'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import AiCalendarPanel from './calendar_panel.vue'
import Header from './header.vue'
import ResizablePanel from './resizable_panel.vue'
import StrivoButton from './strivo_button.vue'
import StrivoInput from './strivo_input.vue'
import { leadTabIntoPopovers } from '../popover_tab.ts'
import { composeWord } from '../testing/input_method.ts'

const shell = {
  isWin: true,
  isMaximized: () => true,
  maximize: vi.fn<() => void>(),
  toggleMax: vi.fn<() => void>(),
  close: vi.fn<() => void>(),
}

beforeEach(() => {
  localStorage.clear()
  vi.clearAllMocks()
  Object.assign(globalThis, { shell })
})
afterEach(() => document.body.replaceChildren())

function show(component: Component, props: Record<string, unknown> = {}, text = ''): HTMLElement {
  const place = document.body.appendChild(document.createElement('div'))
  createApp({ render: () => h(component, props, text ? () => text : undefined) })
    .use(svgIconPlugin)
    .mount(place)
  return place
}

function find<T extends HTMLElement = HTMLElement>(place: ParentNode, selector: string): T {
  const element = place.querySelector<T>(selector)
  if (!element) throw new Error(`${selector} is not on the page`)
  return element
}

test('a disabled button takes no click', () => {
  const onClick = vi.fn<() => void>()
  const props = reactive({ onClick, disabled: true })
  const button = find(show(StrivoButton, props, '保存'), 'button')
  button.click()
  expect(onClick).not.toHaveBeenCalled()
})

test('a field follows the class and the attributes that its owner changes', async () => {
  const props = reactive({ class: '', maxlength: 20 })
  const place = show(StrivoInput, props)
  Object.assign(props, { class: 'is-wrong', maxlength: 6 })
  await nextTick()
  expect(find<HTMLInputElement>(place, '.strivo-input.is-wrong > input').maxLength).toBe(6)
})

test('a word is left alone while it is being composed, and its owner hears of it when it is finished', async () => {
  const heard: string[] = []
  const props = reactive({
    modelValue: '',
    'onUpdate:modelValue': (text: string) => {
      heard.push(text)
      props.modelValue = text.replaceAll("'", '')
    },
  })
  const field = find<HTMLInputElement>(show(StrivoInput, props), 'input')
  const type = async (value: string) => {
    field.value = value
    field.dispatchEvent(new InputEvent('input'))
    await nextTick()
  }
  field.dispatchEvent(new CompositionEvent('compositionstart'))
  await type("lang'qiao")
  expect(field.value).toBe("lang'qiao")
  await type('廊桥')
  field.dispatchEvent(new CompositionEvent('compositionend'))
  await nextTick()
  expect([field.value, props.modelValue, heard]).toEqual(['廊桥', '廊桥', ['廊桥']])
  await type("a'b")
  expect(field.value).toBe('ab')
})

test('the clear button empties the field, an unfinished word too, and leaves the focus in it; it shows only when there is something to clear', async () => {
  const props = reactive({
    modelValue: '南枝',
    clearable: true,
    readonly: false,
    'onUpdate:modelValue': (text: string) => Object.assign(props, { modelValue: text }),
  })
  const place = show(StrivoInput, props)
  find<HTMLInputElement>(place, 'input').focus()
  await composeWord("lang'q")
  await userEvent.click(find(place, '[title="清空"]'))
  expect([props.modelValue, find<HTMLInputElement>(place, 'input').value]).toEqual(['', ''])
  expect(document.activeElement).toBe(find(place, 'input'))
  expect(place.querySelector('[title="清空"]')).toBeNull()
  Object.assign(props, { modelValue: '南枝', readonly: true })
  await nextTick()
  expect(place.querySelector('[title="清空"]')).toBeNull()
})

test('the title bar has its buttons where the system draws none; closing leaves the name that is being changed', async () => {
  const close = vi.fn<() => void>()
  const place = show(Header, { showMax: true, close })
  await expect.poll(() => shell.maximize.mock.calls).toHaveLength(1)
  find(place, '.icon-win-window').click()
  const name = place.appendChild(document.createElement('input'))
  name.focus()
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement?.closest('.win-buttons')).toBeNull()
  name.focus()
  await userEvent.click(find(place, '[title="关闭"]'))
  expect(document.activeElement).not.toBe(name)
  expect(shell.toggleMax).toHaveBeenCalledOnce()
  expect([close.mock.calls.length, shell.close.mock.calls.length]).toEqual([1, 0])
  Object.assign(globalThis, { shell: { ...shell, isWin: false } })
  expect(show(Header).querySelector('button')).toBeNull()
})

test.each([
  ['right', 50, 330],
  ['left, as far as the limit', -200, 200],
])('a panel follows a drag to the %s and keeps its width', async (_case, by, width) => {
  const ends: number[] = []
  const place = show(ResizablePanel, { storageKey: 'pane', onResizeEnd: (end: number) => ends.push(end) })
  const drag = (kind: string, x: number) =>
    (kind === 'mousedown' ? find(place, '.resize-handle') : document).dispatchEvent(
      new MouseEvent(kind, { clientX: x, bubbles: true, cancelable: true }),
    )
  drag('mousedown', 300)
  drag('mousemove', 300 + by / 2)
  drag('mousemove', 300 + by)
  drag('mouseup', 300 + by)
  await nextTick()
  expect(find(place, '.resizable-panel').offsetWidth).toBe(width)
  expect([ends, localStorage.getItem('pane')]).toEqual([[width], String(width)])
  expect(document.body.style.cursor).toBe('')
})

test('a stored width holds until the first drag', async () => {
  localStorage.setItem('pane', '900')
  const place = show(ResizablePanel, { storageKey: 'pane' })
  expect(find(place, '.resizable-panel').offsetWidth).toBe(900)
  find(place, '.resize-handle').dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight' }))
  await nextTick()
  expect(find(place, '.resizable-panel').offsetWidth).toBe(600)
})

test('the date panel reports a chosen day at "确定", today at once, and no day that is ruled out', async () => {
  const chosen = ref<Date[]>([])
  const minute = (date: Date) => date.toString().slice(0, 21)
  const place = show(AiCalendarPanel, {
    modelValue: new Date(2026, 3, 15, 9).getTime(),
    disabledDate: (date: Date) => date.getDate() === 20 && date.getMonth() === 3,
    onChange: (date: Date) => chosen.value.push(date),
  })
  const cells = [...place.querySelectorAll<HTMLElement>('td.available')]
  cells.find((cell) => cell.textContent?.trim() === '16')?.click()
  await nextTick()
  expect(chosen.value).toEqual([])
  find(place, '.strivo-button--primary').click()
  expect(chosen.value.map(minute)).toEqual([minute(new Date(2026, 3, 16, 9))])
  find(place, '.ai-calendar-panel__title button:nth-of-type(2)').click()
  expect(chosen.value.map(minute)[1]).toBe(minute(new Date(new Date().setHours(9, 0))))
})

test('a first date is chosen without the hour of the click', async () => {
  const chosen = ref<Date[]>([])
  const place = show(AiCalendarPanel, { modelValue: null, onChange: (date: Date) => chosen.value.push(date) })
  find(place, 'td.available:not(.today)').click()
  await nextTick()
  find(place, '.strivo-button--primary').click()
  find(place, '.ai-calendar-panel__today').click()
  expect(chosen.value.map((date) => date.toTimeString().slice(0, 8))).toEqual(['00:00:00', '00:00:00'])
})

test('Tab leads from the button of an open popover into it, and Escape back', async () => {
  leadTabIntoPopovers()
  const slots = {
    reference: () => h('button', { id: 'opener' }, '账号'),
    default: () => [h('button', { disabled: true }, '投屏'), h('button', { id: 'settings' }, '设置')],
  }
  const place = document.body.appendChild(document.createElement('div'))
  createApp({ render: () => [h(ElPopover, { trigger: 'click' }, slots), h('button', { id: 'next' })] }).mount(place)
  find(place, '#opener').focus()
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement?.id).toBe('next')

  find(place, '#opener').focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => document.querySelector('#settings')?.checkVisibility({ visibilityProperty: true })).toBe(true)
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement?.id).toBe('settings')
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => document.activeElement?.id).toBe('opener')
})
