import { afterAll, beforeAll, expect } from 'vitest'
import type { CloudChat } from '../cloud/ai/chats.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { until } from '../drive/driver.ts'
import { script } from '../model/scripted_model.ts'
import { story } from '../testing/story.ts'
import { START_MS, WAIT_MS } from '../time_limits.ts'
import { Computer } from './computer.ts'
import { reportFailures } from './failure_report.ts'

/** The assistant's page in the whole program, with the real core and agent server. */

const PHONE = '13800000001'
const step = story()
let cloud: RunningCloud
let userId: string
let desk: Computer

beforeAll(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: PHONE, password: 'secret1', isNewUser: true }))
  desk = new Computer(cloud)
  desk.program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
})

afterAll(async () => {
  await desk?.remove()
  await cloud?.close()
})

reportFailures(() => ({ desk }))

const inPage = (expression: string) => desk.evaluate('main', expression)
const texts = (selector: string) =>
  inPage(`[...document.querySelectorAll('${selector}')].map((one) => one.textContent.trim())`)
const inCloud = () => ((cloud.control.state({ userId }).chats ?? []) as CloudChat[]).map(({ messages }) => messages)
/** A chat that has just changed moves to the top, maybe under the pointer. */
const openChat = (text: string) =>
  until(WAIT_MS, `the chat ${text} does not open`, async () => {
    await desk.window.click({ selector: '.history-item > .cut', text })
    return (await desk.window.find({ selector: '.history-item.is-current', text }))[0]
  })
const answered = (text: string) => desk.window.wait({ selector: '.answer', text })
const fromBottom = () =>
  inPage(`((one) => one.scrollHeight - one.scrollTop - one.clientHeight)(document.querySelector('.chat-scroll'))`)

/** The steps and words that the page keeps of its answers for the case that it does not live to see their end. */
const keptAnswers = () =>
  inPage(`new Promise((done) => {
    const asked = indexedDB.open('mentra_execution_process_cache_v1')
    asked.onsuccess = () => {
      const all = asked.result.transaction('execution_process').objectStore('execution_process').getAll()
      all.onsuccess = () => done(JSON.stringify(all.result))
    }
  })`)

async function ask(question: string): Promise<void> {
  await desk.window.type('.mentra-rich-composer', question)
  await desk.window.press('Enter')
}

step('a card proposes a question; its answer comes with steps, although the first save has failed', async () => {
  await desk.start('login')
  await desk.signInByCode(PHONE)
  await desk.answer('知道了')
  await desk.window.waitGone('.assistant-news')
  await expect.poll(() => cloud.control.state({ userId }).tokenGrants).toHaveLength(1)
  await desk.window.click({ selector: '.quick-card', text: '日程安排' })
  await desk.window.wait({ selector: '.mentra-rich-composer', text: '明天有什么安排', exact: true })
  cloud.control.fault({ path: 'saveChat', code: 500 })
  await desk.window.press('Enter')
  await desk.window.click('button.reply-status', START_MS) // the agent server starts for it
  await desk.window.wait({ selector: '.processing-log', text: '查询日程' })
  await expect.poll(inCloud).toMatchObject([[{ content: '明天有什么安排' }, { role: 'assistant' }]])
  await expect.poll(() => texts('.history-item')).toEqual(['明天有什么安排'])
})

step('two chats answer at once, each with its own text; one that answers cannot be deleted', async () => {
  for (const name of ['甲', '乙']) {
    await desk.window.press('n', 'control')
    await ask(`${name} ${script({ say: `${name}的前半句`, end: 'hang' })}`)
    await answered(`${name}的前半句`)
  }
  await expect.poll(() => texts('.runtime-badge--running')).toHaveLength(2)
  await desk.window.click('text==全部')
  await desk.window.click('.m-sidebar_vidi_tab')
  await openChat('甲')
  await expect.poll(() => texts('.answer')).toEqual(['甲的前半句'])
  await desk.window.click('.history-item.is-current [title="删除会话"]')
  await desk.window.wait('text=当前会话正在回答中，暂不能删除')
})

step(
  'a stop ends one of them and keeps its text; after a kill the chat reopens, and steps are still there',
  async () => {
    await desk.window.click('[title="终止生成"]')
    await desk.window.wait('text==已停止')
    await expect.poll(() => texts('.runtime-badge--running')).toHaveLength(1)
    await expect
      .poll(() => inCloud().flat())
      .toContainEqual(expect.objectContaining({ content: '甲的前半句', subText: '已停止' }))

    await expect.poll(keptAnswers).toContain('乙的前半句')
    await desk.crash()
    cloud.control.fault({ path: '', cut: 'before', count: Infinity })
    await desk.start('main')
    await openChat('甲')
    await answered('甲的前半句')
    await desk.window.wait('text==已停止')
    await openChat('明天')
    await desk.window.click('button.reply-status')
    await desk.window.wait({ selector: '.processing-log', text: '查询日程' })
    cloud.control.clearFaults()
  },
)

step('a slow load is not painted over the chat that was opened after it', async () => {
  const held = Promise.withResolvers<void>()
  cloud.control.fault({ path: 'getChatDetail', until: held.promise })
  await openChat('甲')
  await openChat('乙')
  await expect.poll(() => texts('.message-user-rich')).toEqual([expect.stringContaining('乙')])
  held.resolve()
  await ask(`再问 ${script({ say: '乙的回答' })}`)
  await desk.window.wait('[title="发送消息"]')
  await expect.poll(() => texts('.answer')).toEqual(['乙的前半句应用异常关闭，请重试！', '乙的回答'])
})

step('offline the question stays and is sent again; a long answer is followed, and searched', async () => {
  await inPage(`void Object.defineProperty(navigator, 'onLine', { value: false, configurable: true })`)
  await ask(`长文 ${script({ say: '一段**廊**桥。\n\n', repeat: 60 })}`)
  await desk.window.wait('.resend')
  await desk.window.wait('text=网路异常请重试') // said once the question is stored
  await desk.crash()
  await desk.start('main')
  await desk.window.click('.m-sidebar_vidi_tab')
  await desk.window.click('.resend')
  await expect.poll(() => texts('.message-row > .answer strong')).toHaveLength(60)
  expect(await texts('.message-user-rich')).toHaveLength(3)
  await expect.poll(fromBottom).toBeLessThan(2)

  await desk.window.press('f', 'control')
  await desk.window.type('placeholder=搜索当前会话', '廊桥')
  await desk.window.press('Enter')
  await desk.window.wait('text==1/60 个结果')
  await desk.window.wait('[title="回到底部"]')
  await desk.window.press('Enter', 'shift')
  await desk.window.wait('text==60/60 个结果')
})

step('two chats ask at once, and each is answered when it is on screen', async () => {
  for (const name of ['丙', '丁']) {
    await desk.window.press('n', 'control')
    const command = { tool: 'bash', args: { command: `echo ${name}`, description: '运行' } }
    await ask(`${name} ${script(command, { say: `${name}做完了` })}`)
    await desk.window.wait({ selector: '.ask-dialog pre', text: `echo ${name}` })
  }
  await desk.window.press('n', 'control')
  await desk.window.waitGone('.ask-dialog')
  await expect.poll(() => texts('.runtime-badge--waiting')).toHaveLength(2)
  await openChat('丙')
  await desk.answer('允许本次')
  await answered('丙做完了')
  await openChat('丁')
  await desk.answer('拒绝')
  await answered('丁做完了')
})

step('an article handed over from another page becomes the draft of a new chat', async () => {
  for (const place of ['text==文档空间', 'text==网文收藏', '[aria-label="添加网文"]']) await desk.window.click(place)
  await desk.waitForWindow('add-article')
  await desk.window.type('placeholder=输入网址', 'https://press.example/bridge')
  await desk.window.click('text=前往整理后添加')
  await desk.waitForWindow('main')
  await expect
    .poll(() => texts('.mentra-rich-composer'))
    .toEqual([expect.stringMatching(/网页链接：https:\/\/press\.example\/bridge$/)])
  expect(await texts('.message-row')).toEqual([])
})

step(
  'a text that she writes opens beside the chat, and is edited; a link to nowhere is gone from the answer',
  async () => {
    await desk.window.press('n', 'control')
    const skill = { tool: 'skill', args: { name: 'strivo-compose' } }
    await ask(`写 ${script(skill, { say: '# 廊桥\n\n桥屋有十五间。\n\n', repeat: 20 })}`)
    await expect.poll(() => texts('.note-item-time')).toEqual([expect.stringMatching(/\d{4}-\d\d-\d\d/)])
    expect(await texts('.note-item-title')).toEqual(['廊桥'])
    const written = () => desk.read('body', 'textContent')
    await expect.poll(written).toContain('廊桥桥屋有十五间。'.repeat(20))
    await desk.window.wait('[title="发送消息"]')
    const note = expect.objectContaining({ type: 'note-item', name: '廊桥', html: expect.stringContaining('十五间') })
    await expect.poll(() => inCloud().flat()).toContainEqual(expect.objectContaining({ attachments: [note] }))
    await desk.clickText('p')
    await desk.window.press('End')
    await desk.write('又名风雨桥。')
    await desk.window.click('[title="返回"]')
    await desk.window.click('.note-item')
    await expect.poll(written).toContain('又名风雨桥')

    // it asks back and leaves no note, in which an edit could be kept
    await ask(`写 ${script(skill, { say: '# 石桥\n\n一孔。要改吗？' })}`)
    await expect.poll(written).toContain('要改吗？')
    await desk.window.wait('[title="在笔记中打开"]:not(:disabled)')
    expect(await desk.inText('document.body.isContentEditable')).toBe(false)
    await desk.window.click('[title="历史会话"]')
    await expect.poll(fromBottom).toBeLessThan(2)

    const wrong = { say: '见 [廊桥](strivo://note/0123456789abcdef0123456789abcdef)。' }
    await ask(`找 ${script(wrong, { say: '没有这篇笔记。' })}`)
    await desk.window.wait('text==已检查执行结果')
    expect(await texts('.answer')).toContain('没有这篇笔记。')
    expect(await texts('.answer a')).toEqual([])
  },
)

step('a deleted chat leaves the page and the cloud; switching the assistant off leaves her page', async () => {
  await openChat('甲')
  await desk.window.click('.history-item.is-current [title="删除会话"]')
  await desk.answer('确定')
  await desk.window.wait('.chat-welcome')
  await expect.poll(inCloud).toHaveLength(5)
  expect(await texts('.history-item')).toHaveLength(5)

  await inPage('main.saveMentraVidiFeatureConfig({ enabled: false })')
  await desk.window.waitGone('.m-sidebar_vidi_tab')
  await desk.window.wait('.m-note-list-header')
})
