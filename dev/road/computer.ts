import { globSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import type { RunningCloud } from '../cloud/cloud.ts'
import { connect, type Driver, type DrivenWindow, type Query, until } from '../drive/driver.ts'
import { ATTEMPT_MS, WAIT_MS } from '../time_limits.ts'
import { DEBUGGING_FLAG, runInPage } from './page_script.ts'

interface Place {
  readonly x: number
  readonly y: number
}

/**
 * One computer of a user, with the built program on it. Everything is done by mouse and keys; scripts in the page only tell
 * what it shows.
 */
export class Computer {
  readonly program: ProgramProcess
  private readonly cloud: RunningCloud
  private driver: Driver | undefined
  private shown: DrivenWindow | undefined

  constructor(cloud: RunningCloud, browserFlags: readonly string[] = []) {
    this.cloud = cloud
    this.program = new ProgramProcess(cloud.url)
    this.program.setVariable('STRIVO_SELFTEST', '1')
    this.program.setVariable('HOME', this.program.folders.appData)
    this.program.setVariable('XDG_CONFIG_HOME', undefined)
    this.program.addBrowserFlags(DEBUGGING_FLAG, ...browserFlags)
    const dialog = this.program.installScript('file-dialog', 'cat "$0.answer" && rm "$0.answer"')
    this.program.setVariable('STRIVO_FILE_DIALOG', dialog)
  }

  /** The window in use. */
  get window(): DrivenWindow {
    if (!this.shown) throw new Error('the program has not been started')
    return this.shown
  }

  /** Starts the program and waits for the window that it opens with. */
  async start(window: 'login' | 'main'): Promise<void> {
    this.program.startBuilt()
    this.driver = await connect(this.program.folders.appData)
    await this.waitForWindow(window)
  }

  /** The next file dialog answers with this path; one that nobody has prepared is cancelled. */
  willChoose(path: string): void {
    writeFileSync(join(this.program.folders.appData, 'file-dialog.answer'), path)
  }

  /** The files of the program and of its user, by their place below the home folder. */
  files(pattern: string): string[] {
    const { appData } = this.program.folders
    return globSync(pattern, { cwd: appData }).map((name) => join(appData, name))
  }

  /** The names of those that show. */
  async windows(): Promise<string[]> {
    return ((await this.driver?.windows()) ?? []).flatMap(({ name, visible }) => (visible ? name : []))
  }

  /** This window is the one in use from now on. */
  async waitForWindow(name: string): Promise<void> {
    this.shown = await this.driver?.window(name)
  }

  /** Runs in the page of this name. */
  evaluate(page: string, expression: string): Promise<unknown> {
    return runInPage(join(this.program.folders.cacheRoot, 'browser'), page, expression)
  }

  /** Writes a picture of each window that shows into the folder; gives their names. */
  async capture(folder: string): Promise<string[]> {
    const names = await this.windows()
    for (const name of names) await (await this.driver?.window(name))?.capture(join(folder, `${name}.png`))
    return names
  }

  /** The program ends without a chance to put anything in order. */
  async crash(): Promise<void> {
    this.driver?.close()
    this.program.kill()
    await until(WAIT_MS, 'processes are left', async () => !this.program.processes().length || undefined)
  }

  async remove(): Promise<void> {
    this.driver?.close()
    await this.program.remove()
  }

  async signInByCode(mobile: string): Promise<void> {
    const { window } = this
    await window.type('placeholder=请输入手机号', mobile)
    await window.click('text==获取验证码')
    const code = await until(WAIT_MS, 'no code came', async () => this.cloud.accounts.lastCode(mobile))
    await window.type('placeholder=请输入验证码', code)
    await window.click('text==登录')
    await window.click('text==同意并登录')
    await this.waitForWindow('main')
  }

  /** Presses the sync button as soon as no sync is under way; what it brings is for the caller to wait for. */
  async sync(): Promise<void> {
    await this.window.waitGone('.header-sync.syncing')
    await this.window.click('.header-sync')
  }

  /**
   * Waits for what another computer has written, with further syncs: it may only now be on its way to the cloud, and a
   * push that comes during a sync is dropped.
   */
  async syncUntil(query: Query): Promise<void> {
    await until(WAIT_MS, `no sync brings ${JSON.stringify(query)}`, async () => {
      const found = await this.window.wait(query, ATTEMPT_MS).catch(() => undefined)
      // a question may lie over the button
      if (!found) await this.window.click('.header-sync:not(.syncing)', ATTEMPT_MS).catch(() => undefined)
      return found
    })
  }

  async newTextNote(title: string): Promise<void> {
    await this.window.click('.m-note-list-header .strivo-button')
    await this.window.click('text==文字笔记')
    await until(WAIT_MS, 'the new note does not open', async () => {
      if (!(await this.isNew())) return undefined
      // the page may be a moment away from being drawn where it is already said to be
      await this.clickText('#vizevid-title')
      return (await this.inText(`document.activeElement.id === 'vizevid-title'`)) || undefined
    })
    await this.window.insert(title)
    await this.window.press('Enter')
    // a blank pressed here begins a list, but writes nothing in the title, where a busy page still takes the keys
    await until(WAIT_MS, 'Enter does not lead into the text', async () => {
      return (await this.inText(`document.activeElement === document.body`)) || undefined
    })
  }

  /** What the list shows of each note. */
  async notes(): Promise<string[]> {
    const texts = `[...document.querySelectorAll('.g-list-item')].map((row) => row.innerText.replace(/\\s+/g, ' '))`
    return (await this.evaluate('main', texts)) as string[]
  }

  /** Opens a note that the list shows, by its name. */
  async openNote(name: string): Promise<void> {
    await until(WAIT_MS, `the note ${name} does not open`, async () => {
      await this.window.click({ selector: '.g-list-item .name', text: name, exact: true })
      const isOpen = async () => (await this.window.find({ selector: '.note-navigation__name', text: name }))[0]
      return until(ATTEMPT_MS, '', isOpen).catch(() => undefined)
    })
  }

  /** All text of the open note. */
  async shownNote(): Promise<string> {
    const parts = `[...document.querySelectorAll('.note-detail, .mind-show')].map((one) => one.textContent).join()`
    const own = await this.evaluate('main', parts)
    return `${String(own)}\n${String(await this.inText('document.body.textContent'))}`
  }

  async newFolder(name: string): Promise<void> {
    await this.window.click('[aria-label="新建文件夹"]')
    await this.window.wait('.folder-tree input')
    await this.window.insert(name)
    await this.window.press('Enter')
    await this.window.waitGone('.folder-tree input')
  }

  async chooseForNote(title: string, entry: string): Promise<void> {
    const { rect } = await this.window.wait({ selector: '.g-list-item', text: title })
    await this.window.clickAt(rect.x + 30, rect.y + 20, 'right')
    await this.window.choose(entry)
  }

  async moveNote(title: string, folder: string): Promise<void> {
    await this.chooseForNote(title, '移动')
    await until(WAIT_MS, `the folder ${folder} cannot be chosen`, async () => {
      // between two late frames the dialog seems to stand still while it slides in, by nearly the height of a row
      await this.window.click({ selector: '.ai-move__node', text: folder })
      return (await this.window.find({ selector: '.ai-move__node.is-chosen', text: folder }))[0]
    })
    await this.window.waitGone('.dialog-fade-enter-active')
    await this.window.click({ selector: '.ai-move__dialog button', text: '确定' })
    await this.window.waitGone('.ai-move__dialog')
  }

  /** Presses a button of the dialog that comes; one that still slides in can seem to stand, and be missed. */
  async answer(label: string, dialog = ''): Promise<void> {
    const button = { selector: dialog && `${dialog} button`, text: label, exact: true }
    await this.window.wait(button)
    const isSliding = `document.getAnimations().some((one) =>
      one.playState === 'running' && one.effect.getTiming().iterations !== Infinity)`
    await until(WAIT_MS, 'the dialog still moves', async () => !(await this.evaluate('main', isSliding)) || undefined)
    await this.window.click(button)
  }

  /** Opens the note whose row shows this text. */
  async open(text: string): Promise<void> {
    const isShown = async () => {
      const shown = [await this.read('#vizevid-title', 'value'), await this.read('body', 'textContent')]
      return shown.some((part) => String(part).includes(text)) || undefined
    }
    await until(WAIT_MS, `the note with ${text} does not open`, async () => {
      // a message over the window is confirmed first
      if ((await this.window.find('text==确认')).length) await this.window.click('text==确认')
      await this.window.click({ selector: '.g-list-item', text })
      return until(ATTEMPT_MS, '', isShown).catch(() => undefined)
    })
  }

  /** Writes on behind the first line of the open note, and waits until it is stored. */
  async writeOn(text: string): Promise<void> {
    const line = () => this.read('body > :first-child', 'textContent')
    await until(WAIT_MS, `${text} cannot be written`, async () => {
      await this.clickText('body > :first-child')
      return (await this.inText('document.hasFocus() && document.body?.isContentEditable')) || undefined
    })
    await this.window.press('End')
    await this.window.insert(text)
    const isWritten = async () => String(await line()).endsWith(text) || undefined
    await until(WAIT_MS, `${text} is not written`, isWritten)
    await this.window.wait({ selector: '.g-list-item', text })
  }

  /** Writes lines as a person does, so that "* " begins a list and "[] " a task. */
  async write(...lines: string[]): Promise<void> {
    for (const [place, line] of lines.entries()) {
      if (place) await this.window.press('Enter')
      const [, sign, text = line] = /^(\*|\[\]) (.*)$/.exec(line) ?? []
      if (sign) {
        await this.window.insert(sign)
        await this.window.press('Space')
      }
      if (text) await this.window.insert(text)
    }
  }

  /** Another program has copied this picture; here it is pasted. */
  async pastePicture(png: Uint8Array): Promise<void> {
    const bytes = Buffer.from(png).toString('base64')
    await this.evaluate(
      'main',
      `fetch('data:image/png;base64,${bytes}').then((answer) => answer.blob())
        .then((blob) => navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })])).then(() => 1)`,
    )
    const count = async () => Number(await this.inText('document.images.length'))
    const before = await count()
    await this.window.press('v', 'control')
    await until(WAIT_MS, 'no picture is pasted', async () => (await count()) > before || undefined)
  }

  private isNew(): Promise<unknown> {
    return this.inText(`document.body?.isContentEditable && document.querySelector('#vizevid-title')?.value === ''`)
  }

  /** What the editor's page holds. */
  read(selector: string, field: 'value' | 'textContent' | 'innerHTML'): Promise<unknown> {
    return this.inText(`document.querySelector('${selector}')?.${field}`)
  }

  /** The editor has a page of its own in the window; notes on paper have another one. */
  inText(expression: string): Promise<unknown> {
    const frame = `[...document.querySelectorAll('iframe[id$="_ifr"]')].find((one) => one.checkVisibility())`
    return this.evaluate('main', `((frame) => frame && ((document) => ${expression})(frame.contentDocument))(${frame})`)
  }

  async clickText(selector: string, button?: 'left' | 'right'): Promise<void> {
    const find = () =>
      this.inText(`(({ x, y, width, height }, box, scale = width / frame.offsetWidth) =>
        box && { x: x + (box.x + box.width / 2) * scale, y: y + (box.y + box.height / 2) * scale, top: y, height })(
        frame.getBoundingClientRect(), document.querySelector('${selector}')?.getBoundingClientRect())`) as Promise<
        (Place & { top: number; height: number }) | undefined
      >
    const { x, y } = await until(WAIT_MS, `the text has no ${selector}`, async () => {
      const found = await find()
      if (!found || (found.y > found.top && found.y < found.top + found.height)) return found
      const middle = found.top + found.height / 2
      const { windowId } = this.window
      await this.driver?.ask('scroll', { windowId, x: found.x, y: middle, deltaY: found.y - middle })
      return undefined
    })
    await this.window.clickAt(x, y, button)
  }
}
