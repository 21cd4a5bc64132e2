import { v1 as newId } from 'uuid'
import { STORED_CLASS } from '../../../base/stored_html.ts'
import { iconButton } from '../menus/icons.ts'
import { mayEdit, onPage } from '../menus/places.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { hostOf } from './host.ts'
import type { Things } from './things.ts'

const ALLOWED = 'todo-add-server'
/** About as wide as the host's pop-ups, and their least distance from the window's edge. */
const POP_UP_PX = 300
const POP_UP_EDGE_PX = 64
const LINK = 'data-thing-id'

/**
 * A task that is written anew becomes a to-do once the caret leaves its line, where the host allows it. Tasks that came
 * with the note or by pasting stay what they are. Beside a linked task stand its due time and folder.
 */
export function taskPlugin(editor: NoteEditor, profile: EditorProfile, things: Things | undefined): void {
  editor.options.register('todo_add_server', { processor: 'boolean', default: false })
  /** Tasks of which the user is writing the first words. */
  const fresh = new WeakSet<Element>()
  let current: HTMLElement | undefined

  const taskAtCaret = () => {
    const item = editor.dom.getParent(editor.selection.getStart(), 'li')
    return item?.classList.contains(STORED_CLASS.TASK_ITEM) ? item : undefined
  }
  const settle = () => {
    const item = current
    current = undefined
    const isAllowed = editor.options.get('todo_add_server') === true && editor.getBody().classList.contains(ALLOWED)
    if (!item?.isConnected || !fresh.has(item) || item.hasAttribute(LINK) || !isAllowed) return
    const title = titleOf(item)
    if (!title || !things) return
    fresh.delete(item)
    const id = newId()
    // The link belongs to the line, whatever is undone later.
    editor.undoManager.ignore(() => item.setAttribute(LINK, id))
    const doneFlag = item.classList.contains(STORED_CLASS.DONE) ? 1 : 0
    things.add({ id, title, expireTime: 0, doneFlag, delFlag: 0, dirId: '0' })
    hostOf(profile).batchUpdateThing?.(JSON.stringify({ id, title, type: 'add', expireTime: 0, doneFlag, delFlag: 0 }))
    editor.dispatch('input', new InputEvent('input', { inputType: 'formatLinkTask' }))
  }
  editor.on('input', () => {
    const item = taskAtCaret()
    if (current && item !== current) settle()
    // Its first letters: nothing stood here when the caret came.
    if (item && !item.hasAttribute(LINK) && titleOf(item).length === 1) fresh.add(item)
    if (item) current = item
  })
  editor.on('NodeChange', () => {
    const item = taskAtCaret()
    if (current && item !== current) settle()
    bar?.show(item?.hasAttribute(LINK) ? item : undefined)
  })
  editor.on('blur', settle)
  editor.on('SetContent', (event) => {
    if ((event as { isNoteInit?: boolean }).isNoteInit) current = undefined
  })
  const bar = things && new ThingBar(editor, profile, things)
}

const titleOf = (item: Element): string => (item.textContent ?? '').replace(/[\u200B\uFEFF]/g, '').trim()

/** The due time and the folder of the to-do at the caret. */
class ThingBar {
  private readonly element = document.createElement('div')
  private readonly editor: NoteEditor
  private readonly profile: EditorProfile
  private readonly things: Things
  private item: HTMLElement | undefined

  constructor(editor: NoteEditor, profile: EditorProfile, things: Things) {
    this.editor = editor
    this.profile = profile
    this.things = things
    this.element.className = 'note-thing'
    this.element.hidden = true
    editor.on('init', () => {
      editor.getContainer().append(this.element)
      editor.getDoc().addEventListener('scroll', () => this.show(undefined), { passive: true })
    })
    editor.on('blur', () => this.show(undefined))
    editor.on('remove', () => this.element.remove())
  }

  show(item: HTMLElement | undefined): void {
    const thing = item && this.things.get(item.getAttribute(LINK) ?? '')
    this.element.hidden = !thing || !mayEdit(this.editor)
    this.item = item
    if (!thing || !item) return
    const ask = (member: 'showEditThingExpireTime' | 'showEditThingDir' | 'showDelThing') => () => {
      if (!this.item) return
      // Hosts count from the frame's top and from the window's right edge, and the pop-up opens beside the buttons.
      const { top, height } = this.item.getBoundingClientRect()
      const { right: end } = this.element.getBoundingClientRect()
      const rect = { top, height, right: Math.max(POP_UP_EDGE_PX, window.innerWidth - end - POP_UP_PX) }
      const record = { ...this.things.get(thing.id), title: titleOf(this.item) }
      hostOf(this.profile)[member]?.(JSON.stringify({ rect, thing: record }))
    }
    const due = thing.expireTime ? dayOf(thing.expireTime) : ''
    this.element.replaceChildren(
      labelled(iconButton('time', '截止时间', ask('showEditThingExpireTime')), due),
      labelled(iconButton('folder', '待办分类', ask('showEditThingDir')), thing.dirName ?? ''),
      iconButton('remove', '删除待办', ask('showDelThing')),
    )
    // Behind the last word, where it covers nothing.
    const text = this.editor.dom.createRng()
    text.selectNodeContents(item)
    const end = onPage(this.editor, [...text.getClientRects()].at(-1) ?? item.getBoundingClientRect())
    const frame = this.editor.getContainer().getBoundingClientRect()
    this.element.style.top = `${end.y + end.height / 2 - frame.y - 14}px`
    this.element.style.left = `${end.right - frame.x + 12}px`
  }
}

function labelled(button: HTMLButtonElement, text: string): HTMLButtonElement {
  if (text) button.append(text)
  return button
}

function dayOf(time: number): string {
  const date = new Date(time)
  return `${date.getMonth() + 1}月${date.getDate()}日`
}
