import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { STORED_CLASS } from '../../base/stored_html.ts'
import { thingsOf } from './plugins/things.ts'
import { randomNumbers } from './random_html.ts'
import { openEditor, putCaret, saved } from './testing.ts'
import type { NoteEditor, RichHostApi, ThingRecord } from './types.ts'

const SEEDS = 20
const STEPS = 14

/** What the core knows of the to-dos. Each was made for the line that began with its `word`. */
type Stored = Required<Pick<ThingRecord, 'id' | 'title' | 'doneFlag' | 'delFlag'>> & { readonly word: string }

/** A note of tasks, its to-dos in their list, and somebody who changes both. */
class Walk {
  readonly todos = new Map<string, Stored>()
  readonly steps: string[] = []
  private readonly wrong: string[] = []
  private readonly editor: NoteEditor
  private readonly below: (limit: number) => number
  private readonly tickedHere: string[] = []
  private words = 0

  constructor(editor: NoteEditor, seed: number) {
    this.editor = editor
    this.below = randomNumbers(seed * 7919)
    window.MCEAPI = { batchUpdateThing: (json) => this.add(JSON.parse(json) as ThingRecord) }
    const tasks = Array.from({ length: 3 }, () => {
      const word = this.word()
      this.todos.set(`t-${word}`, { id: `t-${word}`, title: word, doneFlag: 0, delFlag: 0, word })
      return `<ul class="${STORED_CLASS.TASK_LIST}"><li class="${STORED_CLASS.TASK_ITEM}" data-thing-id="t-${word}">${word}</li></ul>`
    })
    editor.setContent(`${tasks.join('')}<p>end</p>`, { isNoteInit: true })
    this.tell([...this.todos.values()])
  }

  async step(): Promise<void> {
    const acts = Object.entries(this.acts)
    const [name, act] = acts[this.below(acts.length)]!
    this.steps.push(name)
    await act()
    this.steps.push(this.seen())
    if (this.below(2)) this.save()
  }

  /** The note is left, and what was written in it is stored. */
  leave(): void {
    this.put(this.editor.getBody().lastElementChild!, true)
    this.editor.dispatch('blur')
    this.save()
  }

  /** The lines with the word that each to-do was made for; "?" for a task without one. */
  seen(): string {
    return this.lines()
      .map((line) => {
        const id = line.getAttribute('data-thing-id')
        const kind = line.matches(`.${STORED_CLASS.TASK_ITEM}`) ? '[]' : line.matches('li') ? '-' : ''
        return `${kind}${line.textContent.trim()}${id ? `=${this.todos.get(id)?.word ?? 'none'}` : ''}`
      })
      .join(' | ')
  }

  faults(): string[] {
    const taken = new Set<string>()
    const faults = this.lines().flatMap((line) => {
      const [word = ''] = line.textContent.trim().split(' ')
      const id = line.getAttribute('data-thing-id') ?? ''
      if (!word || !line.matches(`.${STORED_CLASS.TASK_ITEM}`)) return []
      const all = [...this.todos.values()]
      const [own, todo] = [all.filter((one) => one.word === word), this.todos.get(id)]
      const isDeleted = all.some((one) => one.delFlag && line.textContent.includes(one.word))
      if (!todo) return isDeleted ? [] : `${word} has none`
      if (taken.has(id)) return `${word} shares that of ${todo.word}`
      taken.add(id)
      if (own.length && !own.includes(todo)) return `${word} has that of ${todo.word}`
      return todo.delFlag || !!todo.doneFlag === line.matches(`.${STORED_CLASS.DONE}`) ? [] : `${word} has another tick`
    })
    return [...this.wrong, ...faults]
  }

  private readonly acts: Record<string, () => Promise<void> | void> = {
    'a new line': async () => {
      this.put(this.any(), true)
      await userEvent.keyboard(`{Enter}${this.word()}`)
    },
    'another word': async () => {
      this.put(this.any(), true)
      await userEvent.keyboard(` ${this.word()}`)
    },
    task: () => this.turn('inserttask'),
    bullet: () => this.turn('InsertUnorderedList'),
    split: async () => {
      this.put(this.any(), true)
      await userEvent.keyboard('{Control>}{ArrowLeft}{/Control}{Enter}')
    },
    'join with the line before': async () => {
      const line = this.any()
      this.put(line, false)
      await userEvent.keyboard(line.matches('li') ? '{Backspace}{Backspace}' : '{Backspace}')
    },
    'join with the next line': async () => {
      this.put(this.any(), true)
      await userEvent.keyboard('{Delete}')
    },
    move: async () => {
      const [line, other] = [this.any(), this.any()]
      if (line === other || !line.textContent.trim()) return
      this.put(line, false)
      await userEvent.keyboard('{Shift>}{End}{/Shift}{Control>}x{/Control}')
      this.put(other, true)
      await userEvent.keyboard('{Enter}{Control>}v{/Control}')
    },
    drag: async () => {
      const [line, other] = [this.any(), this.editor.getBody().lastElementChild!]
      if (line === other || !line.textContent.trim() || !other.textContent.trim()) return
      this.put(other, false)
      const { x, y, height } = this.editor.selection.getRng().getBoundingClientRect()
      const words = this.editor.dom.createRng()
      words.selectNodeContents(line)
      this.editor.selection.setRng(words)
      const place = { clientX: x + 1, clientY: y + height / 2, view: this.editor.getWin(), bubbles: true }
      line.dispatchEvent(new DragEvent('dragstart', place))
      const dataTransfer = new DataTransfer()
      dataTransfer.setData('text/plain', line.textContent)
      other.dispatchEvent(new DragEvent('drop', { ...place, dataTransfer, cancelable: true }))
      // the editor moves it once the event is over
      await new Promise((done) => void setTimeout(done))
    },
    'tick here': () => {
      const line = this.any()
      if (!line.textContent.trim()) return
      this.tickedHere.push(line.textContent)
      const { left, top } = line.getBoundingClientRect()
      const place = { clientX: left - 5, clientY: top + 5, view: this.editor.getWin(), bubbles: true }
      line.dispatchEvent(new MouseEvent('click', place))
    },
    undo: () => userEvent.keyboard('{Control>}z{/Control}'),
    'undo twice': () => userEvent.keyboard('{Control>}zz{/Control}'),
    redo: () => userEvent.keyboard('{Control>}y{/Control}'),
    'tick in the list': () => this.change((todo) => ({ doneFlag: 1 - todo.doneFlag })),
    'rename in the list': () => this.change((todo) => ({ title: `${todo.title} too` })),
    'delete in the list': () => this.change(() => ({ delFlag: 1 })),
    'written elsewhere': () => {
      this.leave()
      this.editor.setContent(`${saved(this.editor)}<p>${this.word()}</p>`, { isNoteInit: true })
      this.tell([...this.todos.values()])
    },
  }

  private turn(command: string): void {
    this.put(this.any(), true)
    this.editor.execCommand(command)
  }

  private change(make: (todo: Stored) => Partial<Stored>): void {
    const all = [...this.todos.values()]
    const todo = all[this.below(all.length)]
    if (!todo) return
    this.save()
    this.todos.set(todo.id, { ...todo, ...make(todo) })
    this.tell([this.todos.get(todo.id)!])
  }

  private add({ id, title = '' }: ThingRecord): void {
    const [word = ''] = title.split(' ')
    if ([...this.todos.values()].some((one) => one.word === word && !one.delFlag)) this.wrong.push(`${word} has two`)
    this.todos.set(id, { id, title, doneFlag: 0, delFlag: 0, word })
  }

  private save(): void {
    const things = thingsOf(this.editor)!
    const changes = things.changes()
    for (const { id, ...change } of changes) {
      const todo = this.todos.get(id)
      if (todo) this.todos.set(id, { ...todo, ...change })
      if (todo && 'doneFlag' in change && !this.tickedHere.some((text) => text.includes(todo.word)))
        this.wrong.push(`${todo.word} is ticked by nobody`)
    }
    things.settle(changes)
  }

  private tell(todos: readonly Stored[]): void {
    this.editor.execCommand('SetThingCacheData', false, Object.fromEntries(todos.map((one) => [one.id, one])))
  }

  private word = (): string => `k${++this.words}`
  private lines = (): Element[] => this.editor.dom.select('p,li')
  private any = (): Element => this.lines()[this.below(this.lines().length)]!

  private put(line: Element, isEnd: boolean): void {
    this.editor.focus()
    this.editor.selection.select(line, true)
    this.editor.selection.collapse(!isEnd)
    this.editor.nodeChanged()
  }
}

const OPTIONS = { plugins: 'lists jmqtask', todo_add_server: true }

test('a line that is no task while its note is closed finds its to-do again', async () => {
  const batchUpdateThing = vi.fn<RichHostApi['batchUpdateThing']>()
  window.MCEAPI = { batchUpdateThing }
  const open = async (html: string, things: object) => {
    const editor = await openEditor('rich', OPTIONS)
    editor.getBody().classList.add('todo-add-server')
    editor.setContent(html, { isNoteInit: true })
    editor.execCommand('SetThingCacheData', false, things)
    return editor
  }
  const list = `<ul class="${STORED_CLASS.TASK_LIST}"><li class="${STORED_CLASS.TASK_ITEM}" data-thing-id="t">call</li></ul>`
  const first = await open(`${list}<p>end</p>`, { t: { id: 't', title: 'call Ann', doneFlag: 1 } })
  putCaret(first, 'call')
  first.execCommand('inserttask')
  const [html, things] = [saved(first), JSON.parse(decodeURIComponent(thingsOf(first)!.all()))]
  expect([html.includes('data-thing-id'), thingsOf(first)!.withoutLine()]).toEqual([false, []])
  first.remove()

  const second = await open(html, things)
  putCaret(second, 'call')
  second.execCommand('inserttask')
  putCaret(second, 'end')
  expect(saved(second)).toMatch(/class="vizevid-task-item active"[^>]* data-thing-id="t"/)
  expect(batchUpdateThing).not.toHaveBeenCalled()
  second.remove()
})

test('each task made here has its to-do, once, whatever is done to its line and in the list', async () => {
  const editor = await openEditor('rich', OPTIONS)
  editor.getBody().classList.add('todo-add-server')
  const wrong: unknown[] = []
  for (let seed = 1; seed <= SEEDS; seed++) {
    const walk = new Walk(editor, seed)
    for (let count = 0; count < STEPS; count++) await walk.step()
    walk.leave()
    if (walk.faults().length) wrong.push({ seed, faults: walk.faults(), end: walk.seen(), steps: walk.steps })
  }
  expect(wrong).toEqual([])
  editor.remove()
})
