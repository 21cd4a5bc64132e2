import { nextTick, ref, type Ref, watch } from 'vue'
import type { SkillMenuItem } from './skills/skill_menu_items.ts'
import { findSlashQuery, type SlashQuery } from './skills/slash_query.ts'
import {
  createCommandChip,
  createSkillChip,
  type DraftSegment,
  hasMarks,
  parseMarkedDraftSegments,
  parseSlashDraftSegments,
} from './skill_tokens.ts'

interface Span {
  readonly start: number
  readonly end: number
}

/** What the rich composer offers; its places count the characters of `value`. */
interface Composer {
  readonly value: string
  readonly selectionStart: number
  readonly selectionEnd: number
  focus(): void
  whenComposed(work: () => void): void
  setSelectionRange(start: number, end?: number): void
  isCursorAtInlineTokenBoundary(offset: number): boolean
  /** This one and the next answer where the caret is afterwards. */
  replaceTextRange(text: string, range: Span): number
  insertSkillToken(name: string, range: Span, options: { kind: 'skill' | 'command'; displayName: string }): number
}

const COMMAND_FIRST = /^\/([\w.:-]+)(?=\s|$)\s*/

/** What is done to the composer's text from outside, and the slash that is being typed in it. */
export function useDraft(composer: Readonly<Ref<Composer | null>>, items: Readonly<Ref<readonly SkillMenuItem[]>>) {
  const draft = ref('')
  const slashQuery = ref<SlashQuery>()
  /** The menu was closed, and stays so until the next key. */
  const isDismissed = ref(false)

  function updateSlashQuery(): void {
    const { value = '', selectionStart: caret = 0, selectionEnd = 0 } = composer.value ?? {}
    const isPlain = caret === selectionEnd && !composer.value?.isCursorAtInlineTokenBoundary(caret)
    slashQuery.value = isPlain ? findSlashQuery(value, caret) : undefined
    if (!slashQuery.value) isDismissed.value = false
  }
  watch(draft, updateSlashQuery, { flush: 'post' })

  function dismissMenu(): void {
    isDismissed.value = true
    composer.value?.focus()
  }

  const segmentsOf = (text: string): DraftSegment[] =>
    hasMarks(text)
      ? parseMarkedDraftSegments(text)
      : parseSlashDraftSegments(
          text,
          items.value.map(({ source, ...item }) => ({ ...item, kind: source === 'command' ? 'command' : 'skill' })),
        )

  function insertSegments(segments: readonly DraftSegment[], place?: Span): void {
    const { selectionStart: start = 0, selectionEnd = 0 } = composer.value ?? {}
    const span = place ?? { start, end: selectionEnd }
    let end = span.start
    if (span.start !== span.end) end = composer.value?.replaceTextRange('', span) ?? end
    let isAfterToken = false
    for (const segment of segments) {
      const at = { start: end, end }
      // a token brings the blank behind it
      if (segment.kind === 'text')
        end = composer.value?.replaceTextRange(isAfterToken ? segment.text.replace(/^ /, '') : segment.text, at) ?? end
      else {
        const { kind, name, label } = segment.chip
        end = composer.value?.insertSkillToken(name, at, { kind, displayName: label }) ?? end
      }
      isAfterToken = segment.kind === 'token'
    }
    updateSlashQuery()
  }
  const whole = (): Span => ({ start: 0, end: composer.value?.value.length ?? 0 })

  /** In place of the slash and what was typed behind it, if anything was. */
  function insertToken(
    kind: 'skill' | 'command',
    name: string,
    { displayName = '', place = slashQuery.value }: { displayName?: string; place?: Span | undefined } = {},
  ): void {
    const item = items.value.find(
      (one) => (one.source === 'command') === (kind === 'command') && one.name.toLowerCase() === name.toLowerCase(),
    )
    const label = displayName || item?.displayName || name
    const chip = kind === 'command' ? createCommandChip(name, label) : createSkillChip(name, label)
    if (chip) insertSegments([{ kind: 'token', chip }], place)
  }

  return {
    draft,
    slashQuery,
    isDismissed,
    updateSlashQuery,
    dismissMenu,
    insertToken,

    /** Text with tokens in it; otherwise the composer takes it as it is. */
    pasteTokens(event: ClipboardEvent, isBusy: boolean): boolean {
      const segments = segmentsOf(event.clipboardData?.getData('text/plain') ?? '')
      if (!segments.some(({ kind }) => kind === 'token')) return false
      event.preventDefault()
      if (!isBusy) insertSegments(segments)
      return true
    },

    setDraftText: (text: string) => insertSegments(segmentsOf(text), whole()),

    /** Shows what was typed before. Only tokens are typed anew: with hundreds of lines that takes seconds. */
    restore(text: string): void {
      if (hasMarks(text)) insertSegments(segmentsOf(text), whole())
      else draft.value = text
    },

    /** A command may stand at its beginning; all else is plain text. */
    setDraftPlainText(text: string): void {
      const clean = text.trim()
      const [found = '', name = ''] = COMMAND_FIRST.exec(clean) ?? []
      insertSegments([{ kind: 'text', text: clean.slice(found.length) }], whole())
      if (name) insertToken('command', name, { place: { start: 0, end: 0 } })
    },

    mergeDraftText(text: string): void {
      const clean = text.trim()
      const { end } = whole()
      if (!clean) return
      if (!draft.value.trim()) return insertSegments(segmentsOf(clean), whole())
      const gap = /[ \n]$/.test(draft.value) ? '' : ' '
      insertSegments([{ kind: 'text', text: gap }, ...segmentsOf(clean)], { start: end, end })
    },

    /** What was typed after the question had gone stays. */
    release(sent: string): void {
      composer.value?.whenComposed(() => {
        if (draft.value === sent) return void (draft.value = '')
        if (!composer.value || !draft.value.startsWith(sent)) return
        const { selectionStart: caret } = composer.value
        composer.value.replaceTextRange('', { start: 0, end: sent.length })
        composer.value.setSelectionRange(caret - sent.length)
      })
    },

    async focusEnd(): Promise<void> {
      await nextTick()
      composer.value?.focus()
      composer.value?.setSelectionRange(Infinity)
    },
  }
}
