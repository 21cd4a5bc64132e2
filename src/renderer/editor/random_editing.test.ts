import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { PAGE_SAVE_OPTIONS } from '../../note_format/page_text/page_text_options.ts'
import { htmlToPageText, pageTextToHtml } from '../fusion/page_text.ts'
import { randomNumbers } from './random_html.ts'
import { openEditor } from './testing.ts'

const LINES =
  '<ol><li>f</li></ol><ul class="vizevid-task-container" data-mce-type="task"><li class="vizevid-task-item active">g</li></ul>'
const NOTES = {
  rich: `<h1>a b</h1><p>c <a href="http://d.example">d</a> e</p>${LINES}<table><tbody><tr><td>h</td><td>i</td></tr></tbody></table><p>j</p>`,
  pageText: `<h1>a b</h1><p>c <strong>d</strong> e</p>${LINES}<p>j</p>`,
}

const KEYS = (
  '{Enter} {Backspace} {Delete} x {Tab} {Shift>}{Tab}{/Shift} {End} {Home} {ArrowDown} {ArrowUp} ' +
  '{Shift>}{ArrowDown}{/Shift} {Shift>}{ArrowRight}{ArrowRight}{/Shift} {Control>}1{/Control} {Control>}2{/Control} ' +
  '{Control>}a{/Control} {Control>}b{/Control} {Control>}e{/Control} {Control>}u{/Control} {Control>}z{/Control}'
).split(' ')
const COMMANDS =
  'InsertOrderedList InsertUnorderedList inserttask jmqcrossline RemoveFormat JustifyRight Indent Outdent'.split(' ')

/** What a reader sees of lines: their kind, place, number and tick, and the words. */
function seen(root: Element): string {
  const copy = root.cloneNode(true) as Element
  for (const hidden of copy.querySelectorAll('[data-mce-bogus="all"],br')) hidden.remove()
  return (
    copy.innerHTML
      .replace(/<\/?(?:span|strong|font)\b[^>]*>/g, '')
      // the editor keeps a second copy of each style
      .replace(/ data-mce-style="[^"]*"/g, '')
      .replace(/<(\w+)([^>]*)>/g, (_tag, name: string, attributes: string) =>
        [
          `<${name}`,
          ...(attributes.match(/text-align: \w+|padding-left: \w+|\bstart="\d+"|\bactive\b/g) ?? []).toSorted(),
          '>',
        ].join(' '),
      )
      .replace(/[\u200B\uFEFF]/g, '')
      .replace(/\s+|&nbsp;/g, ' ')
      .replace(/ +(?=<)|(?<=>) +/g, '')
      .replace(/(?:<p[^>]*><\/p>)+$/, '')
  )
}

test.each(['rich', 'pageText'] as const)(
  'what the editor shows comes back when it is opened again: %s',
  async (kind) => {
    const editor = await openEditor(kind, {
      indentation: '119px',
      plugins: 'image lists jmqtask jmqcrossline table jmqheading autolink link',
    })
    const stored = () =>
      kind === 'rich' ? editor.getContent() : pageTextToHtml(htmlToPageText(editor.getContent(), PAGE_SAVE_OPTIONS))
    for (let seed = 1; seed <= 30; seed++) {
      const below = randomNumbers(seed * 7919)
      editor.setContent(NOTES[kind], { isNoteInit: true })
      editor.execCommand('UpdateListStore')
      editor.focus()
      const lines = editor.dom.select('h1,p,li,td')
      editor.selection.select(lines[below(lines.length)]!, true)
      editor.selection.collapse(below(2) === 0)
      const steps: string[] = []
      for (let count = 0; count < 6; count++) {
        const [key, command] = [KEYS[below(KEYS.length)]!, COMMANDS[below(COMMANDS.length)]!]
        const isKey = below(3) > 0
        steps.push(isKey ? key : command)
        if (isKey) await userEvent.keyboard(key)
        else editor.execCommand(command)
      }
      // a note of rules alone counts as empty
      if (!editor.getBody().textContent.trim()) continue
      const again = editor.dom.create('div')
      again.innerHTML = stored()
      expect([seed, steps, seen(again)]).toEqual([seed, steps, seen(editor.getBody())])
    }
    editor.remove()
  },
)
