/*
 * Puts one signed-in computer in front of a cloud, attaches things to a question by mouse and
 * keys, and checks the answer, then does the same with dictated speech. Both steps share the cloud
 * and the computer and run in order: the second carries on in the window that the first has signed
 * in and left on the assistant's page. What the page shows is polled through short expressions,
 * and what was spoken is checked on the cloud's record of requests.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, beforeAll, expect } from 'vitest'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { story } from '../testing/story.ts'
import { START_MS } from '../time_limits.ts'
import { Computer } from './computer.ts'
import { reportFailures } from './failure_report.ts'

/** What a question carries reaches the assistant, in the whole program: files, a document, notes, a folder, speech. */

const PHONE = '13800000001'
const SAID = '明天上午去济川桥，给守桥的阿公带两张照片。'
const step = story()
let cloud: RunningCloud
let desk: Computer

beforeAll(async () => {
  cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: PHONE, password: 'secret1' })
  await cloud.control.seedSample({ userId })
  // Chromium then takes a generated microphone that gives off beeps, so dictation needs no real
  // device and the sound sent is not silence.
  desk = new Computer(cloud, ['--use-fake-device-for-media-stream'])
  const { appData } = desk.program.folders
  // takes the place of the system's file manager
  desk.program.installScript('xdg-open', `printf %s "$1" > '${join(appData, 'opened')}'`)
  // The folder goes in front because the first match in PATH wins over the system's own xdg-open.
  desk.program.setVariable('PATH', `${appData}:${process.env.PATH}`)
  desk.program.setVariable('STRIVO_FLAGS', 'isAssistantOff=0,isOpenModelOff=0')
})

afterAll(async () => {
  await desk?.remove()
  await cloud?.close()
})

// Passed as a function because desk is still undefined when this line runs.
reportFailures(() => ({ desk }))

const inPage = (expression: string) => desk.evaluate('main', expression)
const texts = (selector: string) =>
  inPage(`[...document.querySelectorAll('${selector}')].map((one) => one.textContent.trim())`)
const draft = () => inPage(`document.querySelector('.mentra-rich-composer').textContent`)
const chips = () => texts('.composer-attachments .cut')
/**
 * Before a request has come this is undefined; Number() makes NaN of it, which is greater than
 * nothing, so a poll goes on.
 */
const heard = () => cloud.control.requests({ path: 'v2/iat' }).at(-1)?.fields
const row = (text: string) => ({ selector: '.picker-row', text })

/** A real file, as a file manager drops it. */
async function drop(path: string, name: string): Promise<void> {
  await desk.window.wait('.composer')
  // The expression is text, so the bytes travel as base64. The name lands between single quotes
  // and must hold none.
  await inPage(`(() => {
    const bytes = Uint8Array.from(atob('${readFileSync(path).toString('base64')}'), (one) => one.charCodeAt(0))
    const dataTransfer = new DataTransfer()
    dataTransfer.items.add(new File([bytes], '${name}'))
    const options = { bubbles: true, cancelable: true, dataTransfer }
    document.querySelector('.composer').dispatchEvent(new DragEvent('drop', options))
  })()`)
}

step('a file, a document of the shelf, a note and a folder are read for the answer', async () => {
  await desk.start('login')
  await desk.signInByCode(PHONE)
  await desk.window.click('.m-sidebar_vidi_tab')
  const contract = join(desk.program.folders.appData, '合同.docx')
  const writer = join(import.meta.dirname, '../../skills/document_scripts/write_document.py')
  // The forty-seven days stand neither in the question nor in the file name, so an answer that
  // gives them must come from the text of the document.
  execFileSync('python3', [writer, contract], { input: '# 维修合同\n\n工期为四十七天。\n' })
  await drop(contract, '合同.docx')
  await expect.poll(chips).toEqual([expect.stringMatching(/^合同-.*\.docx$/)])

  await desk.window.click('text==添加附件')
  await desk.window.click('text==添加Office中心文档')
  await desk.window.click(row('编辑体例'))
  await desk.answer('确定')
  await expect.poll(() => texts('.composer-attachments small')).toEqual([])

  await desk.window.click('text==添加笔记')
  await desk.window.click(row('家里'))
  await desk.answer('确定')
  await expect.poll(chips).toHaveLength(3)
  await desk.window.type('.mentra-rich-composer', '都看看')
  await desk.window.press('Enter')
  // What she attached is read without a question.
  await desk.window.wait({ selector: '.answer', text: '工期为四十七天' }, START_MS)
  await desk.window.wait({ selector: '.answer', text: '「家里」里有' })
  expect([await chips(), await draft()]).toEqual([[], ''])

  await desk.window.click('text==工作区')
  const opened = join(desk.program.folders.appData, 'opened')
  // Until the script has run the value is false, which toMatch refuses, so the poll goes on.
  // printf adds no line break, so the path ends right at the $.
  await expect.poll(() => existsSync(opened) && readFileSync(opened, 'utf8')).toMatch(/\/workspace$/)
})

step('speech is written as it is spoken, and into no other chat; leaving the page closes the microphone', async () => {
  await desk.window.click('[title="语音输入"]')
  await expect.poll(draft).toBe(SAID)
  expect(Number(heard()?.loudest)).toBeGreaterThan(1000)
  await desk.window.click('text==全部')
  await desk.window.click('.m-sidebar_vidi_tab')
  await desk.window.wait('[title="语音输入"]')
  await expect.poll(draft).toBe(SAID)

  // Without this, heard() would still give the first recording, whose frames would satisfy the
  // poll below at once.
  cloud.control.clearRequests()
  await desk.window.click('[title="语音输入"]')
  await desk.window.wait('[title="停止录音"]')
  // the microphone is open before the service is
  await expect.poll(() => Number(heard()?.frames)).toBeGreaterThan(0)
  await desk.window.press('n', 'control')
  await desk.window.wait('[title="语音输入"]')
  // Both are polled together: the cloud must see the recording ended, and the new chat must stay
  // empty.
  await expect.poll(async () => [heard()?.ended, await draft()]).toEqual(['true', ''])

  cloud.control.fault({ path: 'v2/iat', code: 11200 })
  await desk.window.click('[title="语音输入"]')
  await desk.window.wait('text=听写额度已用完')
  await desk.window.wait('[title="语音输入"]')
})
