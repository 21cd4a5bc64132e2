import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { signIn } from '../../src/main/testing/sign_in.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'
import { asset } from '../cloud/seed/assets.ts'
import { connect, type DrivenWindow, type Driver } from './driver.ts'

let cloud: RunningCloud
let program: ProgramProcess
let driver: Driver
let drive: DrivenWindow
let userId: string

beforeEach(async () => {
  cloud = await startCloud()
  ;({ userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' }))
  program = new ProgramProcess(cloud.url)
  program.setVariable('STRIVO_SELFTEST', '1')
  program.start()
  await signIn(program, cloud, userId)
})

afterEach(async () => {
  driver?.close()
  await program?.remove()
  await cloud?.close()
})

async function openDrive(): Promise<void> {
  driver = await connect(program.folders.appData)
  await program.evaluate('main', `shell.send('new_window', { name: 'cloud' })`)
  drive = await driver.window('cloud')
}

/** It opens where the failed ones are. */
async function openList(): Promise<DrivenWindow> {
  await expect.poll(async () => (await driver.windows()).map(({ name }) => name)).toContain('transfer-list')
  await drive.click('[aria-label=传输列表]')
  return driver.window('transfer-list')
}

const local = (name: string) => join(program.folders.temp, name)
const command = (fields: object) =>
  program.evaluate('main', `shell.send('notify_trans_list', ['msg', ${JSON.stringify(fields)}])`)
const namesInCloud = () =>
  cloud.store
    .table<{ fileName: string }>('drive')
    .all(userId)
    .map(({ fileName }) => fileName)
const childPid = (script: string) => program.processes().find((one) => one.command.includes(script))?.pid ?? NaN

function upload(name: string, content: string | Buffer = name) {
  writeFileSync(local(name), content)
  return command({ action: 'add', type: name.endsWith('jpg') ? 'image' : 'file', filePaths: [local(name)], dirId: '' })
}

test('only what the cloud serves stands in the drive; a retry, and a download beside a silent upload', async () => {
  cloud.control.fault({ path: '.pdf', status: 403 })
  cloud.control.fault({ path: 'getDownloadUrl', data: { code: false }, count: 3 })
  await upload('拒绝.pdf') // before the list's window exists
  await upload('读不到.txt')
  await openDrive()
  await drive.wait({ selector: '.ai-badge .is-danger', text: '2' })
  expect(namesInCloud()).toEqual([])
  expect(await drive.text()).not.toContain('上传成功')

  const list = await openList()
  // by name, since the rows stand in the order in which the files were hashed
  const retry = (name: string) => list.click(`.drive-row:has([title="${name}"]) [aria-label=重试]`)
  const changed = 'saved again since'
  writeFileSync(local('读不到.txt'), changed)
  await retry('读不到.txt')
  await upload('桥.jpg', asset('cover_bridge.jpg'))
  await drive.wait('text=共2个')
  await drive.wait({ selector: '.ai-badge .is-danger', text: '1' })

  rmSync(local('拒绝.pdf'))
  await expect.poll(() => list.find('.drive-good')).toHaveLength(2) // they push the failed row down
  await retry('拒绝.pdf')
  await list.wait('text=文件不存在')

  cloud.control.clearFaults() // how many of them the program has met depends on its speed
  cloud.control.fault({ path: '.docx', silent: true })
  await upload('沉默.docx')
  const rows = cloud.store.table<{ fileName: string; url: string; fileSize: number }>('drive').all(userId)
  expect(rows.find(({ fileName }) => fileName === '读不到.txt')?.fileSize).toBe(changed.length)
  const row = rows.find(({ fileName }) => fileName === '桥.jpg') // the retry may have ended after it
  const downloadUrl = await program.evaluate(
    'main',
    `api.getDowloadUrl('${userId}', 'image', '${row?.url}').then((reply) => reply.data.data.url[0])`,
  )
  const item = JSON.stringify({ ...row, fileName: '/../桥.jpg' })
  await command({ action: 'addDownload', type: 'image', filepath: local('down'), list: item, downloadUrl })
  await drive.wait('.ai-table .drive-good')
  expect(readdirSync(local('down'))).toEqual(['___桥.jpg'])
  expect(readFileSync(local('down/___桥.jpg')).equals(asset('cover_bridge.jpg'))).toBe(true)

  await list.click('text==正在上传')
  await list.wait('[role=progressbar]')
  await list.click('text==全部取消')
  await list.click('text==传输完成')
  await list.click('text==清空记录')
  await list.click('[aria-label=关闭]')
  await upload('之后.epub')
  await drive.wait('text==之后')
  await drive.waitGone('.ai-badge b')
  expect(namesInCloud()).not.toContain('沉默.docx')
  for (const log of readdirSync(join(program.folders.cacheRoot, 'log')).filter((name) => name.endsWith('.log')))
    expect(program.readFile(`log/${log}`)).not.toMatch(/signature=\w/)
})

test('a core that dies blocks nothing, and what a restart cut off can be retried', async () => {
  await openDrive()
  const puts = () => cloud.control.requests({ path: '.pdf' }).length
  cloud.control.fault({ path: '.pdf', silent: true, count: 2 })
  await upload('一.pdf')
  await expect.poll(puts).toBe(1)
  await upload('二.pdf')
  process.kill(childPid('core/index'), 'SIGKILL')
  await expect.poll(puts).toBe(2)
  await drive.wait({ selector: '.ai-badge .is-primary', text: '1' })

  driver.close()
  program.stop()
  await program.exited()
  program.start()
  await expect.poll(() => program.windows()).toContain('main')
  await openDrive()
  await drive.wait({ selector: '.ai-badge .is-danger', text: '2' })
  await (await openList()).click({ selector: '[aria-label=重试]', index: 0 })
  await drive.wait('text==二')
})

test('a file that arrives only after the logout is done, and stands in the drive', async () => {
  await openDrive()
  const gate = Promise.withResolvers<void>()
  cloud.control.fault({ path: '.pdf', until: gate.promise })
  await upload('一.pdf')
  await expect.poll(() => cloud.control.requests({ path: '.pdf' })).toHaveLength(1)
  const locks = `navigator.locks.query().then(({ held }) => held.length)`
  expect(await program.evaluate('main', locks)).toBe(1)
  await program.evaluate('main', `shell.send('logout')`)
  await expect.poll(() => program.windows()).toEqual(['login'])
  gate.resolve()
  driver.close()
  await signIn(program, cloud, userId)
  await openDrive()
  await drive.wait('text==一')
  await drive.waitGone('.ai-badge b')
})

test('folders are made, renamed, filled and deleted; search, sort and paging ask the cloud', async () => {
  for (let i = 1; i <= 12; i++)
    cloud.drive.addFile(userId, { fileName: `稿${i}.v2.pdf`, fileSize: 100 - i, url: `attachment/${i}.pdf` })
  await openDrive()
  const firstName = async () => (await drive.find('.drive-sheet__body .drive-cut'))[0]?.text.split(' ')[0]
  const menu = async (name: string, line: string) => {
    await drive.waitGone('.drive-name-input')
    const { rect } = await drive.wait({ selector: '.drive-sheet__body .drive-cut', text: name })
    await drive.clickAt(rect.x + 4, rect.y + 4, 'right')
    await drive.choose(line)
  }
  const enterName = async (name: string) => {
    await drive.type('.drive-name-input input', name)
    await drive.press('Enter')
  }
  await drive.click('text==上传时间')
  await expect.poll(firstName).toBe('稿1.v2')
  await drive.click({ selector: '.el-pager li', text: '2' })
  await expect.poll(firstName).toBe('稿11.v2')
  await drive.type('placeholder=搜索', '稿7')
  await drive.press('Enter')
  await drive.wait('text=共1个')
  await drive.click('[aria-label=清空]')

  await drive.click('text==新建文件夹')
  await enterName('a/b')
  await drive.wait('text=文件名不能为空且不能包含')
  await enterName(' 书稿 ')
  await menu('书稿', '重命名')
  await enterName('旧稿')
  await drive.wait('text==旧稿')
  await menu('稿1.v2', '移动到')
  await drive.click({ selector: '[role=radio]', text: '旧稿' })
  await drive.click('text==移动到此')
  await drive.waitGone('text==稿1.v2')
  await drive.waitGone('text==移动到此')
  await menu('旧稿', '打开')
  await drive.wait('text==稿1.v2')
  await drive.click('.cloud-title h1 button')
  await menu('旧稿', '删除')
  await drive.wait('text=你确定要永久删除该文件夹吗')
  await drive.click('.ai-delete .strivo-button--danger')
  await drive.wait('text=共11个')
})

test('the transfer server serves a page, comes back after a crash, and ends with the session', async () => {
  await cloud.objects.put('public', 'image', 'a.txt', '廊桥')
  cloud.objects.publish('public', 'image', 'a.txt')
  const task = JSON.stringify({ id: 1, type: 0, url: `${cloud.url}/public/image/a.txt`, filepath: local('a.txt') })
  const transfer = () =>
    program.evaluate(
      'main',
      `new Promise((end) => shell.transfer(${task}, (text) => text.includes('"start"') || end(JSON.parse(text).what), () => end('lost')))`,
    )
  expect(await transfer()).toBe('success')
  expect(readFileSync(local('a.txt'), 'utf8')).toBe('廊桥')
  const ps = (...args: string[]) => execFileSync('ps', args, { encoding: 'utf8' })
  const mainPid = ps('-o', 'ppid=', '-p', String(childPid('core/index'))).trim()
  const serverPid = () => Number(/(\d+) .*pipe_adapter/.exec(ps('-ww', '-o', 'pid=,args=', '--ppid', mainPid))?.[1])
  process.kill(serverPid(), 'SIGKILL')
  await expect.poll(transfer).toBe('success')
  await program.evaluate('main', `shell.send('logout')`)
  await expect.poll(serverPid).toBeNaN()
})
