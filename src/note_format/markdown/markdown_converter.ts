/*
 * Turns a text into tokens and HTML while telling listeners about the notes inside it. The base
 * class holds the tokens and runs the tokenizer, renderer and serializer built here from one set
 * of options. The overrides hook the events into its steps: a whole text is reported in one go and
 * its open note ended, while a piece reports just the tokens it touched.
 */
import type { DomNode, HtmlParser } from '../dom.ts'
import { pageParser } from '../dom.ts'
import { stripIndexAndActionMarkup } from './display_markup.ts'
import { MarkdownRenderer } from './markdown_renderer.ts'
import { MarkdownSerializer } from './markdown_serializer.ts'
import { MarkdownTokenizer } from './markdown_tokenizer.ts'
import type { NoteItemEventMap, NoteItemListener } from './note_item_events.ts'
import { NoteItemEvents } from './note_item_events.ts'
import type { MarkdownConverterOptions } from './options.ts'
import { DEFAULT_OPTIONS } from './options.ts'
import { readLanguage } from './rules/note_item_labels.ts'
import { TextConverter } from './text_converter.ts'
import type { MarkdownToken } from './tokens.ts'

/** The note dialect, as answers of the assistant and generated notes are written. One converter serves one text. */
export class MarkdownConverter extends TextConverter {
  private readonly events = new NoteItemEvents()

  constructor(given: MarkdownConverterOptions = {}, domParser?: HtmlParser) {
    // Given values win over the defaults, and the language is put last, so it has passed through
    // readLanguage in either case.
    const options = { ...DEFAULT_OPTIONS, ...given, language: readLanguage(given.language) }
    const dialect = {
      tokenizer: new MarkdownTokenizer(options),
      renderer: new MarkdownRenderer(options),
      serializer: new MarkdownSerializer(options),
    }
    // The events field exists only once this call returns, so the base constructor must not reach
    // an override that uses it.
    super(options, dialect, domParser)
  }

  override parse(markdown: string): MarkdownToken[] {
    this.events.resetNoteItemEventState()
    const tokens = super.parse(markdown)
    this.dispatch(tokens)
    // A whole text has no continuation, so a note still open ends here as not closed by its
    // marker.
    this.events.finalizeNoteItemEvents(false)
    return tokens
  }

  override renderAppendByDomGetLast(): DomNode[] {
    this.events.finalizeUnlessOpen(this.tokens.at(-1))
    return super.renderAppendByDomGetLast()
  }

  override clean(): void {
    // Comes before the tokens are dropped, so that listeners still get the end of an open note.
    this.events.finalizeNoteItemEvents(false)
    super.clean()
    this.events.resetNoteItemEventState()
  }

  /** Also works where no HTML parser is. */
  filterExtraData(html: string): string {
    return stripIndexAndActionMarkup(html, pageParser())
  }

  on<K extends keyof NoteItemEventMap>(eventName: K, listener: NoteItemListener<K>): void {
    this.events.on(eventName, listener)
  }

  off<K extends keyof NoteItemEventMap>(eventName: K, listener: NoteItemListener<K>): void {
    this.events.off(eventName, listener)
  }

  protected override append(piece: string): number {
    // Tokens before this index stand unchanged; those from it on are new or were read again, and
    // go to the events.
    const kept = super.append(piece)
    this.dispatch(this.tokens.slice(kept))
    return kept
  }

  private dispatch(tokens: readonly MarkdownToken[]): void {
    if (this.options.eableNoteItemBlock === true) this.events.dispatchNoteItemEvents(tokens)
  }
}
