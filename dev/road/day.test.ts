/*
 * Takes two computers of one account through a day: something is done at the desk, goes through
 * the cloud, and is looked for on the laptop. The steps share the cloud, both computers and the
 * sample notes, and they build on each other, so they cannot be reordered or run singly. The first
 * starts the desk and the second the laptop; the restored version takes back a sentence from the
 * first step, the assistant finds the event of the calendar step, and the command-line tool
 * searches for words written at the start.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, onTestFinished } from 'vitest'
import { CliTool } from '../../src/core/testing/cli_tool.ts'
import { OutsideTool } from '../../src/core/testing/outside_tool.ts'
import { readDocx } from '../../src/core/testing/read_docx.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { asset } from '../cloud/seed/assets.ts'
import { script } from '../model/scripted_model.ts'
import { story } from '../testing/story.ts'
import { START_MS } from '../time_limits.ts'
import { Computer } from './computer.ts'
import { reportFailures } from './failure_report.ts'

/** A day with the whole program: each subject once, at a desk, and what another computer of the account shows of it. */

const PHONE = '13800000001'
const PASSWORD = 'secret1'
const step = story()
let cloud: RunningCloud
let userId: string
let desk: Computer
let laptop: Computer

beforeAll(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: PHONE, password: PASSWORD, userName: '南枝' }))
  await cloud.control.seedSample({ userId })
  desk = newComputer()
  laptop = newComputer()
  desk.program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0,isPdfExportOff=0')
})

afterAll(async () => {
  // The programs go before the cloud they talk to. The question marks cover a setup that failed
  // before these were assigned.
  await Promise.all([desk?.remove(), laptop?.remove()])
  await cloud?.close()
})

reportFailures(() => ({ desk, laptop }))

/** The account has signed in on it before. It is day there, so that the next full hour is still today's. */
function newComputer(): Computer {
  const computer = new Computer(cloud)
  // The signs of these zones are reversed: Etc/GMT-8 is eight hours ahead of UTC. At 11 UTC it is
  // 19 there; at 12 UTC the other zone, four hours behind, gives 8. The local hour thus stays
  // between 8 and 19, and the next full hour is 20 at the latest.
  computer.program.setVariable('TZ', new Date().getUTCHours() < 12 ? 'Etc/GMT-8' : 'Etc/GMT+4')
  // Written before the first start, so that the program opens with its main window, which start()
  // waits for, and not with the login.
  computer.program.writeFile('offline_info', JSON.stringify(cloud.control.logIn({ userId })))
  return computer
}

async function open(computer: Computer, folder: string, note: string): Promise<void> {
  // openNote finds a note only in the list on show, so its folder is chosen first.
  await computer.window.click({ selector: '.folder-tree *', text: folder })
  await computer.openNote(note)
}

async function start(computer: Computer): Promise<void> {
  await computer.start('main')
  await computer.answer('我知道了') // the privacy policy has changed
  await computer.window.waitGone('text==我知道了')
}

/** One note of each kind: its folder, and what is written into it. */
const NOTES = {
  进山三天的安排: ['廊桥', '伞也带上。'],
  '读《考工记》札记': ['古籍', '抄了两遍。'],
  封面纸样对比: ['廊桥', '就用乙。'],
  第三章结构: ['廊桥', '台风天拴船'],
  老木匠谈木拱: ['廊桥', '就这么简单。'],
} as const

step('notes of every kind are opened and written in', async () => {
  await start(desk)
  const { window } = desk
  const openNote = async (name: keyof typeof NOTES) => {
    const [folder, text] = NOTES[name]
    await open(desk, folder, name)
    return text
  }
  // The argument is worked out first, so the note is open before writeOn looks for its first line.
  await desk.writeOn(await openNote('进山三天的安排'))

  const quotation = await openNote('读《考工记》札记')
  await window.click({ selector: '.read-images', index: 1 })
  await window.click('.text-block')
  // With control, End goes to the end of the whole text; alone it would stop at the end of the
  // line.
  await window.press('End', 'control')
  await window.insert(quotation)

  const choice = await openNote('封面纸样对比')
  await desk.clickText('li')
  await window.press('End')
  await window.insert(choice)

  const branch = await openNote('第三章结构')
  await window.click({ selector: '.qtx-text', text: '晚上点灯' })
  await window.press('Enter')
  await window.insert(branch)
  await window.press('Enter')
  await window.click('[aria-label="大纲模式"]')
  // The words are looked for in another view of the note, not in the field where they were typed.
  await window.wait({ selector: '.outline-view', text: branch })

  const sentence = await openNote('老木匠谈木拱')
  await window.click({ selector: '.para-text', index: 1 })
  await window.press('End')
  await window.insert(sentence)
  await desk.sync()
  // sync() only presses the button. The laptop starts in the next step and needs these changes in
  // the cloud.
  await window.waitGone('.header-sync.syncing')
})

/** How many pictures the open note shows, and how many of them are blank. */
const pictures = (computer: Computer) =>
  computer.evaluate(
    'main',
    `((all) => [all.length, all.filter((one) => !one.naturalWidth).length])(
      [...document.querySelectorAll('.note-detail-layout img')].filter((one) => one.checkVisibility()))`,
  )

step('another computer shows them with what was written, their ink and their sound', async () => {
  await start(laptop)
  for (const [name, [folder, text]] of Object.entries(NOTES)) {
    await open(laptop, folder, name)
    await expect.poll(() => laptop.shownNote(), { message: name }).toContain(text)
    // A picture that is broken or not yet loaded has a natural width of 0, so this asks for five
    // visible pictures, none of them blank.
    if (name === '读《考工记》札记') await expect.poll(() => pictures(laptop)).toEqual([5, 0])
  }
  // The loop has left the last entry of NOTES open, and that is the recording played here; another
  // order of NOTES would break this.
  await laptop.window.click('[aria-label="播放"]')
  await laptop.window.wait('text=00:02 /')
})

step('a note is exported as it stands; its version from before is restored, here and there', async () => {
  const file = join(desk.program.folders.temp, '安排.docx')
  await open(desk, '廊桥', '进山三天的安排')
  desk.willChoose(file)
  await desk.chooseForNote('进山三天的安排', '导出')
  await desk.window.click('text==Word')
  await desk.waitForWindow('export')
  await desk.window.wait('text=文件导出完成')
  await desk.window.click('text==关闭')
  // desk.window stays on the window last waited for, so it has to be led back once the export
  // window is closed.
  await desk.waitForWindow('main')
  // join() puts commas between lines, so a match shows the new sentence in the same line, directly
  // behind the old one.
  expect((await readDocx(file)).lines.join()).toContain('正好。伞也带上。')

  await desk.window.click('text==更多')
  await desk.window.click('text==历史版本')
  await desk.window.click('text==版本1')
  await desk.window.click({ selector: 'button:enabled', text: '恢复', exact: true })
  // The button just pressed has the same label, so the message box is named to tell the two apart.
  await desk.answer('恢复', '.el-message-box')
  await expect.poll(() => desk.shownNote()).not.toContain('伞也带上')
  // Opened before the sync, so the laptop has to replace the text of a note that is already on
  // show.
  await open(laptop, '廊桥', '进山三天的安排')
  await desk.sync()
  await desk.window.waitGone('.header-sync.syncing')
  await laptop.sync()
  await expect.poll(() => laptop.shownNote()).not.toContain('伞也带上')
})

async function openCalendar({ window }: Computer): Promise<void> {
  await window.click('text==日程')
  // The click waits for this dialog, so the function serves for the first opening on a computer
  // and is called once for each.
  await window.click('.learning-step-dialog [title="关闭"]')
  await window.waitGone('.learning-step-dialog')
}

step('an event and a task are made, and stand in the day of both computers', async () => {
  const { window } = desk
  await openCalendar(desk)
  for (const [kind, subject] of [
    ['事件', '雨天拍桥'],
    ['任务', '洗照片'],
  ] as const) {
    await window.click('text==新建')
    await window.click({ selector: '[role=menuitem]', text: kind })
    await window.type('placeholder=添加主题', subject)
    await window.click('text==保存')
    await window.waitGone('placeholder=添加主题')
  }
  await openCalendar(laptop)
  await laptop.sync()
  for (const computer of [desk, laptop]) {
    await computer.window.click('.view-menu')
    await computer.window.click({ selector: '.view-menu__items [role=menuitem]', text: '日', exact: true })
    await computer.syncUntil('text==雨天拍桥')
    await computer.syncUntil('text==洗照片')
  }
})

/** A text of many screens. */
const BOOK = Array.from({ length: 12 }, (_chapter, at) =>
  [
    `第${at + 1}章 守桥`,
    ...Array.from({ length: 30 }, (_line, row) => `${at + 1}-${row + 1} 早上先扫桥，晚上点灯。`),
  ].join('\n'),
).join('\n')

async function openShelf(computer: Computer): Promise<void> {
  await computer.waitForWindow('main')
  await computer.window.click('text==文档空间')
  await computer.window.click('text==书架')
}

step('a book is shelved and read; here and there it opens again at the same place', async () => {
  const file = join(desk.program.folders.temp, '守桥人.txt')
  writeFileSync(file, BOOK)
  const book = { selector: '.shelf-list [data-local-id]', text: '守桥人' }
  await openShelf(desk)
  desk.willChoose(file)
  await desk.window.click('text==本地导入')
  await desk.window.doubleClick(book)
  await desk.waitForWindow('reader')
  await desk.window.click('[title="目录"]')
  await desk.window.click('text==第7章 守桥')
  // This fits only the first line of chapter 7: the blank after the 1 keeps out 7-10 to 7-19. A
  // book opened at its beginning would show 1-1.
  await desk.window.wait('text=7-1 早上')
  await desk.window.click('.ai-window__close')
  await openShelf(laptop)
  await laptop.sync()
  await laptop.syncUntil(book)
  await laptop.window.doubleClick(book) // fetches it
  await laptop.syncUntil({ ...book, text: '已读' })
  for (const computer of [desk, laptop]) {
    // On the desk, the window in use is still the reader closed above; the shelf is in the main
    // one.
    await computer.waitForWindow('main')
    await computer.window.doubleClick(book)
    await computer.waitForWindow('reader')
    await computer.window.wait('text=7-1 早上')
    await computer.window.click('.ai-window__close')
    await computer.waitForWindow('main')
  }
})

step('a file crosses the file station as it is', async () => {
  const file = join(desk.program.folders.temp, '图说.pdf')
  const content = asset('bridge.pdf')
  writeFileSync(file, content)
  desk.willChoose(file)
  await desk.window.click('text==文件驿站')
  await desk.window.click('[aria-label="上传文件"]')
  await expect
    .poll(() => cloud.control.state({ userId }).filePort)
    .toContainEqual(expect.objectContaining({ name: '图说.pdf' }))
  await laptop.window.click('text==文件驿站')
  await laptop.window.click({ selector: '.file-block', text: '图说.pdf' })
  // Exactly one file with the same bytes will do: none gives [], one half written gives [false],
  // and a second copy makes the list too long.
  const arrived = () => laptop.files('**/图说*.pdf').map((path) => readFileSync(path).equals(content))
  await expect.poll(arrived).toEqual([true])
})

step('the assistant looks into the calendar, asks before she runs a command, and is stopped', async () => {
  const { window } = desk
  const ask = async (question: string) => {
    await window.type('.mentra-rich-composer', question)
    await window.press('Enter')
  }
  await window.click('.m-sidebar_vidi_tab')
  await window.press('n', 'control')
  await ask('今天有什么安排？')
  await window.wait({ selector: '.answer', text: '雨天拍桥' }, START_MS) // the agent server starts for it
  const sum = join(desk.program.folders.temp, 'sum.txt')
  const count = { tool: 'bash', args: { command: `expr 40 + 7 > ${sum}`, description: '相加' } }
  // What the model is to do travels inside the question: first the call of bash, then the closing
  // words.
  await ask(`数一数 ${script(count, { say: '数好了' })}`)
  await window.wait({ selector: '.ask-dialog pre', text: 'expr 40 + 7' })
  // Checked while the dialog is open; the shell would create the file as soon as the command
  // began.
  expect(existsSync(sum)).toBe(false)
  await desk.answer('允许本次')
  await window.wait({ selector: '.answer', text: '数好了' })
  expect(readFileSync(sum, 'utf8')).toBe('47\n')
  // The answer is left hanging after its first words, so that there is still something to stop.
  await ask(`讲桥 ${script({ say: '从前有座桥，', end: 'hang' })}`)
  await window.wait({ selector: '.answer', text: '从前有座桥' })
  await window.click('[title="终止生成"]')
  await window.wait('text==已停止')
})

step('the command-line tool reads what the program wrote', async () => {
  const tool = new CliTool(cloud.url)
  // Registered before the first expectation, so the tool is removed even if one fails.
  onTestFinished(() => tool.remove())
  expect(await tool.run('--username', PHONE, '--password', PASSWORD)).toMatchObject({ code: 0 })
  const api = new OutsideTool(() => tool.port)
  const find = (keyword: string) => api.ask<{ name: string }[]>('/open-model-note/search', { keyword })
  // The words were written into this note in the first step. The list must hold exactly one hit.
  await expect.poll(() => find('就用乙')).toMatchObject([{ name: '封面纸样对比' }])
})
