import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { type App, createApp, h, KeepAlive, nextTick, ref } from 'vue'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { coreAddress } from '../../shared/clients/core_address.ts'
import { fakeBridge } from '../../shared/testing/fake_bridge.ts'
import ChatInput, { type ChatInputSubmission } from './chat_input.vue'
import { composeWord, finishWord } from '../../shared/testing/input_method.ts'

const skill = (name: string, displayName: string) => ({ name, displayName, description: '', source: 'builtin' })

let page: App
let skills: object[]
let workspace: object
const isBusy = ref(false)
/** Whether an answer begins with the next question. */
let isAnswered: boolean
const submitted: ChatInputSubmission[] = []
const onStop = vi.fn<() => void>()
const input = ref<InstanceType<typeof ChatInput>>()

beforeEach(async () => {
  skills = [skill('pdf', 'PDF 文档'), skill('docx', 'Word 文档')].map((one) => ({ ...one, builtin: true }))
  workspace = { success: true, rootPath: '/work', dailyPath: '/work', date: '' }
  const answers = {
    skills: () => ({ success: true, skills }),
    commands: () => ({ success: true, commands: [{ name: 'plan', displayName: '计划', description: '' }] }),
    'orvel-workspace': () => workspace,
  }
  for (const [route, data] of Object.entries(answers))
    fakeBridge.onCloud(`${coreAddress()}/opencode/${route}`, () => ({ code: 200, data: data() }))
  submitted.length = 0
  isBusy.value = false
  isAnswered = false
  onStop.mockClear()
  await openPage()
})
afterEach(() => {
  page.unmount()
  fakeBridge.reset()
  document.body.replaceChildren()
})

async function openPage() {
  const props = { isStopping: false, showRecommendations: true, activeReplyModelCode: '' }
  const onSend = (submission: ChatInputSubmission) => {
    submitted.push(submission)
    isBusy.value = isAnswered
  }
  page = createApp({
    render: () => h(KeepAlive, () => h(ChatInput, { ref: input, isBusy: isBusy.value, ...props, onSend, onStop })),
  }).use(svgIconPlugin)
  page.mount(document.body.appendChild(document.createElement('div')))
  await vi.waitUntil(() => document.querySelector('.footnote button'))
  input.value?.focus()
}

/** The page ends and another begins, in which this account is signed in. */
async function restartAs(userId: string) {
  page.unmount()
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId } }))
  await openPage()
}

const texts = (selector: string) => [...document.querySelectorAll(selector)].map((one) => one.textContent.trim())
const offered = () => texts('.skill-menu [role=option] b')
const chips = () => texts('.composer-attachments > *')
const focused = () => document.activeElement?.role
const notice = async (text: string) => vi.waitFor(() => expect(texts('.el-message').join()).toContain(text))

test('a slash offers commands only at the beginning; what is chosen is sent as a token', async () => {
  await userEvent.keyboard('/')
  await vi.waitFor(() => expect(offered()).toEqual(['计划/plan', 'PDF 文档', 'Word 文档']))
  await userEvent.keyboard('{Enter}a/b ')
  expect(offered()).toEqual([])
  await userEvent.keyboard('、d')
  await vi.waitFor(() => expect(offered()).toEqual(['PDF 文档', 'Word 文档']))
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  expect(submitted).toEqual([])
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(submitted).toHaveLength(1))
  expect(submitted[0]).toMatchObject({
    text: '/plan \u2064/plan\u2062计划\u2064 a/b \u2063/docx\u2062Word 文档\u2063',
    requestedSkill: 'docx',
  })
})

test('what was not sent comes back to its account alone, and is gone once it was sent', async () => {
  const typed = () => texts('[role=textbox]')[0]
  await restartAs('u1')
  await userEvent.keyboard('/pdf{Enter}第一行{Shift>}{Enter}{/Shift}第二行')
  await restartAs('u2')
  expect(typed()).toBe('')
  await restartAs('u1')
  expect(typed()).toBe('PDF 文档 第一行\n第二行')
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(submitted).toHaveLength(1))
  expect(submitted[0]?.text).toBe('\u2063/pdf\u2062PDF 文档\u2063 第一行\n第二行')
  input.value?.clearDraftAfterSuccessfulSend()
  await vi.waitFor(() => expect(typed()).toBe(''))
  await restartAs('u1')
  expect(typed()).toBe('')
  await userEvent.keyboard('甲{Shift>}{Enter}{/Shift}乙')
  await restartAs('u1')
  await userEvent.keyboard('丙')
  expect(typed()).toBe('甲\n乙丙')
  give('drop', [file('附.txt')])
  await vi.waitFor(() => expect(chips()).toHaveLength(1))
  give('drop', [file('晚到.txt')])
  input.value?.openDraft('c2')
  await vi.waitFor(() => expect([typed(), chips()]).toEqual(['', []]))
  await userEvent.keyboard('别处')
  await restartAs('u1')
  await vi.waitFor(() => expect([typed(), chips().length]).toEqual(['甲\n乙丙', 2]))
  input.value?.openDraft('c2')
  await vi.waitFor(() => expect([typed(), chips()]).toEqual(['别处', []]))
})

test('a double click sends the question and lets its answer go on; one more click stops it', async () => {
  isAnswered = true
  await userEvent.keyboard('在吗')
  const button = document.querySelector('.send')!
  await userEvent.dblClick(button, { delay: 100 })
  await vi.waitFor(() => expect(texts('.is-stop')).toHaveLength(1))
  expect([submitted.length, onStop.mock.calls.length]).toEqual([1, 0])
  await userEvent.click(button)
  expect(onStop).toHaveBeenCalledOnce()
})

test("what stands behind the slash counts again when the menu's own search is left empty", async () => {
  await userEvent.keyboard('/pd')
  await vi.waitFor(() => expect(offered()).toEqual(['PDF 文档']))
  await userEvent.clear(document.querySelector('.skill-menu input')!)
  expect(offered()).toHaveLength(3)
  await userEvent.click(document.querySelector('[role=textbox]')!)
  await vi.waitFor(() => expect(offered()).toEqual(['PDF 文档']))
})

test('Enter belongs to the word that is being composed, and Escape closes the menu alone', async () => {
  await composeWord('ni')
  const enter = { key: 'Enter', code: 'Enter', bubbles: true, cancelable: true, isComposing: true }
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', enter))
  await finishWord('你 /')
  await vi.waitFor(() => expect(offered()).toHaveLength(2))
  await userEvent.keyboard('{Escape}')
  expect([offered(), submitted]).toEqual([[], []])
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(submitted).toMatchObject([{ text: '你 /' }]))
  await userEvent.keyboard('还')
  input.value?.clearDraftAfterSuccessfulSend()
  await userEvent.keyboard('有')
  expect(texts('[role=textbox]')).toEqual(['还有'])
})

test('a word that is being composed while the question goes stays whole', async () => {
  await userEvent.keyboard('你好{Enter}')
  await vi.waitFor(() => expect(submitted).toHaveLength(1))
  await composeWord('xiexie')
  input.value?.clearDraftAfterSuccessfulSend()
  await finishWord('谢谢')
  await vi.waitFor(() => expect(texts('[role=textbox]')).toEqual(['谢谢']))
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(submitted[1]).toMatchObject({ text: '谢谢' }))
})

test('a click that leaves the focus nowhere leads to the composer, so that an input method gets the first letter', async () => {
  const answer = document.body.appendChild(document.createElement('p'))
  answer.textContent = '廊桥有顶'
  const closing = document.body.appendChild(document.createElement('button'))
  closing.textContent = '关闭'
  closing.addEventListener('click', () => closing.remove())
  for (const element of [answer, closing]) {
    ;(document.activeElement as HTMLElement).blur()
    await userEvent.click(element)
    await vi.waitFor(() => expect(focused()).toBe('textbox'))
  }
  await userEvent.click(answer, { position: { x: 1, y: 8 } })
  await userEvent.click(answer, { position: { x: 300, y: 8 }, modifiers: ['Shift'] })
  expect(String(getSelection())).toBe('廊桥有顶')
})

test('a skill that is gone is named, and the draft stays; a refused question keeps it too', async () => {
  input.value?.insertSkillTag('pdf')
  skills = [skill('docx', 'Word 文档')]
  window.dispatchEvent(new CustomEvent('mentra:skills-updated'))
  await userEvent.keyboard('看看')
  await vi.waitFor(async () => {
    await userEvent.keyboard('{Enter}')
    expect(texts('.el-message').join()).toContain('技能「pdf」已不存在或不可用')
  })
  expect(texts('[role=textbox]')).toEqual(['PDF 文档 看看'])
  expect(submitted).toEqual([])
})

function give(type: 'paste' | 'drop', files: readonly File[], text = '', html = ''): void {
  const data = new DataTransfer()
  if (html) data.setData('text/html', html)
  for (const file of files) data.items.add(file)
  if (text) data.setData('text/plain', text)
  const target = document.querySelector('[role=textbox]')
  const options = { bubbles: true, cancelable: true }
  target?.dispatchEvent(
    type === 'drop'
      ? new DragEvent(type, { ...options, dataTransfer: data })
      : new ClipboardEvent(type, { ...options, clipboardData: data }),
  )
}
const file = (name: string, type = '') => new File(['text'], name, { type })

test('dropped files are copied, as many as there is room for; one that fails takes none along', async () => {
  const broken = file('坏.txt')
  broken.arrayBuffer = async () => Promise.reject(new Error('gone'))
  give('drop', [file('一.txt'), broken, file('二.exe'), file('三.md'), new File([], '空.txt')])
  await vi.waitFor(() => expect(chips()).toHaveLength(2))
  await notice('部分文件格式暂不支持')
  expect([...fakeBridge.files.keys()].join()).toMatch(/work.一-\d{8}-\d{9}\.txt,.*work.三-/)

  give(
    'drop',
    ['a', 'b', 'c', 'd'].map((name) => file(`${name}.txt`)),
  )
  await vi.waitFor(() => expect(chips()).toHaveLength(5))
  await notice('最多上传 5 个文件或图片')
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(submitted[0]?.attachments).toHaveLength(5))
  input.value?.clearDraftAfterSuccessfulSend()
  await vi.waitFor(() => expect(chips()).toEqual([]))
})

test('files that are dragged over the box mark it until they have left', async () => {
  const session = cdp() as unknown as { send(method: string, params: object): Promise<unknown> }
  const { left, top } = window.frameElement?.getBoundingClientRect() ?? { left: 0, top: 0 }
  const data = { items: [], files: ['/a.txt'], dragOperationsMask: 1 }
  const drag = async (type: string, over: string) => {
    const { x, y } = document.querySelector(over)!.getBoundingClientRect()
    await session.send('Input.dispatchDragEvent', { type, x: left + x + 4, y: top + y + 4, data })
  }
  const box = document.querySelector('.composer')!
  const marks: boolean[] = []
  new MutationObserver(() => marks.push(box.classList.contains('is-over'))).observe(box, { attributeFilter: ['class'] })
  await drag('dragEnter', '[role=textbox]')
  await drag('dragOver', '[role=textbox]')
  await drag('dragOver', '.send')
  await drag('dragOver', '.send')
  await drag('dragOver', '.footnote')
  await vi.waitFor(() => expect(marks.at(-1)).toBe(false))
  expect(marks).toEqual([true, false])
  await drag('dragCancel', '.footnote')
})

test('a picture is pasted as a file, but not the picture of a copied text; a missing folder is told', async () => {
  const picture = file('image.png', 'image/png')
  give('paste', [picture], '表格里的字')
  give('paste', [picture])
  await vi.waitFor(() => expect(chips()).toEqual([expect.stringMatching(/^image-.*\.png$/)]))
  workspace = { success: false, error: '磁盘已满' }
  await userEvent.keyboard('看看')
  give('paste', [file('b.txt')])
  // at once, while the file is on its way
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  await notice('磁盘已满')
  expect([chips().length, submitted.length]).toEqual([1, 0])
  isBusy.value = true
  await nextTick()
  give('drop', [file('c.txt')])
  await notice('当前无法添加附件')
  await userEvent.keyboard('{Enter}')
  expect([texts('[role=textbox]')[0], submitted.length]).toEqual(['看看', 0])
})

test('a picture copied in a note is attached, but no other file that HTML names', async () => {
  localStorage.setItem('userInfo', JSON.stringify({ detail: { userId: 'u' } }))
  const picture = '/app/strivo/data/u/n1/res/桥.png'
  for (const path of [picture, '/etc/secret.png']) fakeBridge.files.set(path, 'bytes')
  give('paste', [], '', '<img src="file:///etc/secret.png">')
  give('paste', [], '', `<img src="file://${picture}"><img src="file:///etc/secret.png">`)
  await vi.waitFor(() => expect(chips()).toEqual([expect.stringMatching(/^桥-.*\.png$/)]))
})

test('a proposed question follows its card until the user changes it', async () => {
  const card = { id: 'weekly', title: '周报', desc: '', icon: 'file-text', command: 'plan' } as const
  const draft = () => texts('[role=textbox]')[0]
  const shown = () => texts('.recommendations .cut')
  input.value?.applyCard({ ...card, questions: ['总结 3 篇笔记', '列出日程'] })
  await vi.waitFor(() => expect([draft(), shown()]).toEqual(['计划 总结 3 篇笔记', ['总结 3 篇笔记', '列出日程']]))
  input.value?.updateCards([{ ...card, questions: ['总结 4 篇笔记'] }])
  await vi.waitFor(() => expect([draft(), shown()]).toEqual(['计划 总结 4 篇笔记', ['总结 4 篇笔记']]))
  await userEvent.keyboard('，分条')
  input.value?.updateCards([{ ...card, questions: ['总结 5 篇笔记'] }])
  await vi.waitFor(() => expect([draft(), shown()]).toEqual(['计划 总结 4 篇笔记，分条', ['总结 5 篇笔记']]))
})
