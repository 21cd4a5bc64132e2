import { v1 as newId } from 'uuid'
import { STORED_CLASS } from '../../../base/stored_html.ts'
import { selectedBlocks } from '../behaviour/selection.ts'
import { iconButton } from '../menus/icons.ts'
import { mayEdit, onPage } from '../menus/places.ts'
import { lineOf } from '../model/lines.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { hostOf } from './host.ts'
import { THING_LINK as LINK, titleOf } from './thing_links.ts'
import type { Things } from './things.ts'

const ALLOWED = 'todo-add-server'
/** How far the host's pop-ups reach beyond the buttons, and their least distance from the window's edge. */
const POP_UP_PX = 180
const POP_UP_EDGE_PX = 64

/**
 * A task that is written anew, or made of a line, becomes a to-do once the caret leaves its line, where the host allows
 * it. Tasks that came with the note or by pasting stay what they are. Beside a linked task stand its due time and folder.
 */
export function taskPlugin(editor: NoteEditor, profile: EditorProfile, things: Things | undefined): void {
  editor.options.register('todo_add_server', { processor: 'boolean', default: false })
  /** The task at the caret. */
  let current: HTMLElement | undefined

  const taskAtCaret = () => {
    const item = editor.dom.getParent(editor.selection.getStart(), 'li')
    return item?.classList.contains(STORED_CLASS.TASK_ITEM) ? item : undefined
  }
  const isAllowed = () => editor.options.get('todo_add_server') === true && editor.getBody().classList.contains(ALLOWED)
  const want = (line: Element | undefined) => {
    if (isAllowed() && line?.classList.contains(STORED_CLASS.TASK_ITEM) && !line.hasAttribute(LINK)) things?.want(line)
  }
  const settle = (here?: Element) => {
    for (const line of (isAllowed() && things?.wanting(here)) || []) {
      // It is made open; a tick that the line has already follows with the next saving.
      const thing = { id: newId(), title: titleOf(line), expireTime: 0, doneFlag: 0, delFlag: 0 }
      things?.add({ ...thing, dirId: '0' }, line)
      hostOf(profile).batchUpdateThing?.(JSON.stringify({ ...thing, type: 'add' }))
    }
  }
  const followCaret = () => {
    const item = taskAtCaret()
    if (item === current) return item
    current = item
    settle(item)
    return item
  }
  editor.on('beforeinput paste', () => {
    const item = taskAtCaret()
    if (item && !titleOf(item)) want(item)
  })
  editor.on('NewBlock', ({ newBlock }) => want(newBlock))
  editor.on('input', () => {
    followCaret()
    bar?.follow()
  })
  editor.on('ExecCommand', ({ command }) => {
    if (command.toLowerCase() !== 'inserttask') return
    for (const block of selectedBlocks(editor)) want(lineOf(block))
    settle(taskAtCaret())
  })
  const showBar = (item = taskAtCaret()) => bar?.show(item?.hasAttribute(LINK) ? item : undefined)
  editor.on('NodeChange', () => showBar(followCaret()))
  // back from one of its pop-ups, with the caret where it was
  editor.on('focus', () => showBar())
  editor.on('blur', () => settle())
  // a window that is closed keeps the focus
  editor.on('init', () => editor.getDoc().addEventListener('visibilitychange', () => settle()))
  const bar = things && new ThingBar(editor, profile, things)
}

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
      editor.getWin().addEventListener('resize', () => this.follow())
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
      hostOf(this.profile)[member]?.(JSON.stringify({ rect, thing: this.things.get(thing.id) }))
    }
    const due = thing.expireTime ? dayOf(thing.expireTime) : ''
    this.element.replaceChildren(
      labelled(iconButton('time', '截止时间', ask('showEditThingExpireTime')), due),
      labelled(iconButton('folder', '待办分类', ask('showEditThingDir')), thing.dirName ?? ''),
      iconButton('remove', '删除待办', ask('showDelThing')),
    )
    this.follow()
  }

  /** It stands behind the last word, where it covers nothing. */
  follow(): void {
    const { item } = this
    if (!item || this.element.hidden) return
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
