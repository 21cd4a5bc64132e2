import { chmodSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import { Computer } from '../../../dev/road/computer.ts'
import { canHold, hold } from '../../../dev/testing/held_files.ts'
import { START_MS } from '../../../dev/time_limits.ts'
import { revealSecret } from '../../base/node/secrets.ts'
import { findBrowser } from '../shell/browser.ts'
import { ProgramProcess } from '../testing/program_process.ts'
import { signIn } from '../testing/sign_in.ts'

let cloud: RunningCloud

beforeAll(async () => {
  cloud = await startCloud()
})

afterAll(() => cloud?.close())

function newCopy(): ProgramProcess {
  const copy = new ProgramProcess(cloud.url)
  onTestFinished(() => copy.remove())
  return copy
}

let accounts = 0
/** Another one for a second try. */
function newAccount() {
  const mobile = String(13_900_000_000 + ++accounts)
  return { mobile, ...cloud.control.createAccount({ mobile, password: 'secret1' }) }
}

/** Its user writes in a new note. */
async function signedInComputer(mobile = newAccount().mobile): Promise<Computer> {
  const computer = new Computer(cloud)
  onTestFinished(() => computer.remove())
  await computer.start('login')
  await computer.signInByCode(mobile)
  // the first sync's end: until then a page may reach the core past its own `fetch`, which tests replace
  await expect.poll(() => computer.program.output).toContain('同步云书架耗时')
  await computer.newTextNote('随手')
  return computer
}

test('two copies open their notes side by side; killing one ends its browser and its core', async () => {
  const { userId } = newAccount()
  const copies = [newCopy(), newCopy()] as const
  for (const copy of copies) {
    copy.writeFile('window_info', JSON.stringify({ maxed: false, w: 1300, h: 900 }))
    copy.start()
  }
  const [killed, other] = copies
  await Promise.all(copies.map((copy) => signIn(copy, cloud, userId)))
  expect(await other.evaluate('main', '[outerWidth, outerHeight]')).toEqual([1300, 900])

  killed.kill()
  await expect.poll(() => killed.processes()).toEqual([])
  expect(await other.evaluate('main', 'typeof shell')).toBe('object')
})

test('the notes open although the core answers long before the browser is there; a browser that dies is told', async () => {
  const copy = newCopy()
  copy.writeFile('offline_info', JSON.stringify(cloud.control.logIn({ userId: newAccount().userId })))
  const [lateBrowser, go] = [join(copy.folders.temp, 'browser'), join(copy.folders.temp, 'go')]
  const script = `#!/bin/sh\nuntil [ -e '${go}' ]; do sleep 0.05; done\nexec '${findBrowser()}' "$@"`
  writeFileSync(lateBrowser, script, { mode: 0o755 })
  copy.setVariable('CHROMIUM', lateBrowser)
  copy.start()
  await expect.poll(() => copy.output).toContain('服务已经启动')
  writeFileSync(go, '')
  await expect.poll(() => copy.windows()).toEqual(['main'])

  const browser = copy.processes().find(({ command }) => /^(?!.*--type=).*--remote-debugging-pipe/.test(command))
  process.kill(Number(browser?.pid), 'SIGKILL')
  expect(await copy.exited()).toBe(1)
  expect(copy.output).toContain('浏览器意外结束')
  await expect.poll(() => copy.processes()).toEqual([])
})

test('what was written a moment before the login or the program ends is kept', async () => {
  const { mobile } = newAccount()
  const computer = await signedInComputer(mobile)
  const { program } = computer
  await computer.write('登录过期前')
  // somebody types on until the login window has the keys, which is when the second save begins
  await computer.inText(`{
    let saves = 0
    let count = 0
    parent.addEventListener('strivo-last-save', () => (saves += 1), true)
    const typeOn = () => {
      if (saves > 1) return
      document.execCommand('insertText', false, '第' + ++count + '句。')
      localStorage.setItem('typed', '第' + count + '句。')
      setTimeout(typeOn, 50)
    }
    typeOn()
  }`)
  await computer.evaluate('main', `shell.send('token-outdate')`)
  await computer.waitForWindow('login')
  await computer.signInByCode(mobile)
  const typed = String(await computer.evaluate('main', `localStorage.getItem('typed')`))
  await expect.poll(() => computer.inText('document.body.textContent')).toEqual(expect.stringContaining(typed))

  await computer.newTextNote('又一篇')
  await computer.write('退出前')
  program.stop()
  await program.exited()
  await computer.start('main')
  await expect.poll(() => computer.inText('document.body.textContent')).toEqual(expect.stringContaining('退出前'))
})

test.each([
  ['refuses', `Response.json({ code: 500, msg: '磁盘已满' })`],
  ['does not answer', 'new Promise(() => {})'],
])('words to which the core %s are asked about at quit, and are there at the next start', async (_case, answer) => {
  const computer = await signedInComputer()
  const { program } = computer
  await computer.evaluate(
    'main',
    `const send = fetch
     fetch = async (url, init) => (String(url).includes('/saveRichNote') ? ${answer} : send(url, init))
     0`,
  )
  await computer.window.insert('被拒绝的字')
  await program.startAgain('--quit')
  await computer.window.click('text==取消')
  await computer.window.waitGone('.shell-message-box')
  await program.startAgain('--quit')
  await computer.window.wait('text=下次启动时会再试着保存')
  // the program may be gone before it has answered
  void computer.window.click('text==退出').catch(() => {})
  await program.exited()

  await computer.start('main')
  await expect.poll(() => computer.notes()).toContainEqual(expect.stringContaining('被拒绝的字'))
})

test('the question at quit goes, and the program ends, when the core takes the words after all', async () => {
  const computer = await signedInComputer()
  const { program } = computer
  await computer.evaluate(
    'main',
    `const send = fetch
     fetch = async (url, init) =>
       !window.isCoreBack && String(url).includes('/saveRichNote') ? Response.json({ code: 500, msg: '' }) : send(url, init)
     0`,
  )
  await computer.window.insert('晚到的字')
  await program.startAgain('--quit')
  await computer.window.wait('text=下次启动时会再试着保存')
  await computer.evaluate('main', 'window.isCoreBack = true')
  await program.exited()

  await computer.start('main')
  await expect.poll(() => computer.notes()).toContainEqual(expect.stringContaining('晚到的字'))
})

test('a change that is lost at quit, and kept nowhere, is asked about until somebody answers', async () => {
  const computer = await signedInComputer()
  await computer.evaluate(
    'main',
    `const send = fetch
     const lost = new Promise((_, fail) => addEventListener('strivo-last-save', fail))
     fetch = async (url, init) => (String(url).includes('/list/setTop') ? lost : send(url, init))
     0`,
  )
  await computer.chooseForNote('随手', '旗标')
  await computer.program.startAgain('--quit')
  await computer.window.wait('text=这些修改可能丢失')
  expect(await Promise.race([computer.program.exited(), delay(3000, 'still asks')])).toBe('still asks')
})

test('the question at quit holds the program neither without its browser nor from a new start that came meanwhile', async () => {
  const copy = newCopy()
  const browser = () => copy.processes().find(({ command }) => /^(?!.*--type=).*--remote-debugging-pipe/.test(command))
  const askAtQuit = async () => {
    const save = `addEventListener('strivo-last-save', ({ detail }) => detail.push(window.isStored || 'kept'))`
    await copy.evaluate('main', save)
    await copy.startAgain('--quit')
    await expect.poll(() => copy.evaluate('main', 'document.body.innerText')).toContain('有修改尚未保存')
  }
  copy.start()
  await signIn(copy, cloud, newAccount().userId)
  await askAtQuit()
  process.kill(Number(browser()?.pid), 'SIGKILL')
  expect(await copy.exited()).toBe(1)

  copy.start()
  await expect.poll(() => copy.windows().catch(String)).toEqual(['main'])
  await askAtQuit()
  await copy.startAgain()
  await copy.evaluate('main', 'window.isStored = true')
  await copy.exited()
  await expect.poll(browser).toBeTruthy()
})

test('words to which the core does not answer are soon on the disk, and there after a kill', async () => {
  const computer = await signedInComputer()
  const core = computer.program.processes().find(({ command }) => command.includes('core/index'))
  process.kill(Number(core?.pid), 'SIGSTOP')
  await computer.window.insert('没有回音的字')
  await computer.window.wait('text=还没有保存，正在重试')
  const { cacheRoot } = computer.program.folders
  const kept = () =>
    computer.files('**/unsaved_texts').map((file) => revealSecret(cacheRoot, readFileSync(file, 'utf8')))
  await expect.poll(() => kept().join()).toContain('没有回音的字')
  computer.program.kill()
  process.kill(Number(core?.pid), 'SIGKILL')
  await computer.crash()
  await computer.start('main')
  await expect.poll(() => computer.notes()).toContainEqual(expect.stringContaining('没有回音的字'))
})

test('the notes open although the first core ends before it answers', async () => {
  const computer = await signedInComputer()
  const core = () => computer.program.processes().find(({ command }) => command.includes('core/index'))
  await computer.write('先前写的')
  await expect.poll(() => computer.notes()).toContainEqual(expect.stringContaining('先前写的'))
  await computer.program.startAgain('--quit')
  await computer.program.exited()
  const started = computer.start('main')
  const { pid } = await vi.waitUntil(core, { timeout: START_MS, interval: 10 })
  // its page has asked this core for the notes by then
  process.kill(pid, 'SIGSTOP')
  await expect.poll(() => computer.evaluate('main', 'document.readyState').catch(String)).toBe('complete')
  process.kill(pid, 'SIGKILL')
  await started
  await expect.poll(() => computer.notes()).toContainEqual(expect.stringContaining('先前写的'))
})

test('a page that hangs does not keep the program from ending', async () => {
  const copy = newCopy()
  copy.start()
  await signIn(copy, cloud, newAccount().userId)
  await copy.evaluate('main', 'void setTimeout(() => { for (;;); })')
  void copy.startAgain('--quit')
  const question = (expression: string) => copy.evaluate('window', expression)
  await expect.poll(() => question('document.body.innerText')).toMatch(/有修改尚未保存[^。]*\s这些修改可能丢失。/)
  // the program may be gone before it has answered
  const quit = `[...document.querySelectorAll('button')].find((one) => one.innerText.includes('退出')).click()`
  void question(quit).catch(() => {})
  await copy.exited()
})

test('a saved login that has run out leads to the login window', async () => {
  const copy = newCopy()
  const { userId } = newAccount()
  const session = cloud.control.logIn({ userId })
  cloud.control.outdate({ userToken: session.userToken, how: 'login' })
  copy.writeFile('offline_info', JSON.stringify(session))
  copy.start()
  await expect.poll(() => copy.windows().catch(String)).toEqual(['login'])
  await expect.poll(() => copy.exists('offline_info')).toBe(false)
  await delay(1000)
  expect(await copy.windows()).toEqual(['login'])
})

test.runIf(canHold)('files that another program holds keep nobody from starting, and nobody signed in', async () => {
  const copy = newCopy()
  const at = (name: string) => join(copy.folders.cacheRoot, name)
  const leftovers = ['temp/export-note', 'browser/downloads', 'browser/message-1.json'].map(at)
  for (const path of leftovers) mkdirSync(path, { recursive: true })
  copy.writeFile('offline_info', JSON.stringify(cloud.control.logIn({ userId: newAccount().userId })))
  const releases = [...leftovers, at('offline_info')].map(hold)
  try {
    copy.start()
    await expect.poll(() => copy.windows().catch(String)).toEqual(['main'])
    await copy.evaluate('main', `shell.send('logout')`)
    await expect.poll(() => copy.windows()).toEqual(['login'])
    copy.stop()
    expect(await copy.exited()).toBe(0)
    copy.start()
    await expect.poll(() => copy.windows().catch(String)).toEqual(['login'])
  } finally {
    for (const release of releases) release()
  }
})

test('the built program closes its folder to other users, and an inherited NODE_ENV opens no automation bridge', async () => {
  const built = new ProgramProcess(cloud.url)
  onTestFinished(() => built.remove())
  chmodSync(built.folders.cacheRoot, 0o755)
  for (const name of ['STRIVO_SELFTEST', 'MODE']) built.setVariable(name, undefined)
  built.setVariable('NODE_ENV', 'development')
  built.startBuilt()
  await expect.poll(() => built.readFile('log/app.log')).toContain('## system info') // the start's last line
  expect(built.readFile('log/app.log')).not.toContain('main selftest initialized')
  expect(statSync(built.folders.cacheRoot).mode & 0o777).toBe(0o700)
})
