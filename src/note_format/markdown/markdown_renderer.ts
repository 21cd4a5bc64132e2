/*
 * Builds one HTML string for a block in two stages: the text of a token first runs through the
 * inline rules in order, then the rule for its type puts the element around it. Both sets of rules
 * are made once from the options, and a kind that is switched off has no rule and falls back to a
 * paragraph or to nothing. Protected methods let a subclass change the inline rules, the table
 * rule and the keeping of tags. A note's body can go through a second renderer of its own.
 */
import { AutoLinkRule } from './inline/auto_link_rule.ts'
import { BoldRule, ItalicRule, StrikeRule, UnderlineRule } from './inline/emphasis_rules.ts'
import { escapeHtmlText } from './inline/escape_html.ts'
import { IndexMarkerRule } from './inline/index_marker_rule.ts'
import { InlineCodeRule } from './inline/inline_code_rule.ts'
import { MarkdownLinkRule } from './inline/markdown_link_rule.ts'
import { PictureRule } from './inline/picture_rule.ts'
import { StyledTextRule } from './inline/styled_text_rule.ts'
import { renderInline } from './inline/tags.ts'
import { MarkdownTokenizer } from './markdown_tokenizer.ts'
import type { MarkdownConverterOptions } from './options.ts'
import { CodeBlockRule, CodeParagraphRule } from './rules/code_rules.ts'
import { isFormula } from './rules/formula_rule.ts'
import { FileUriRule } from './rules/file_uri_rule.ts'
import { HeadingRule, HorizontalLineRule, ParagraphRule, QuoteRule } from './rules/line_rules.ts'
import { BulletListRule, NumberedListRule, TaskListRule } from './rules/list_rules.ts'
import { NoteItemRule } from './rules/note_item_rule.ts'
import { ImageRule, MultimodalRule } from './rules/object_rules.ts'
import { TableRule } from './rules/table_rule.ts'
import type { InlineRule, MarkdownToken, NoteItemToken } from './tokens.ts'
import { MarkdownBlockType as Type } from './tokens.ts'

/** Makes each block the editor's HTML. */
export class MarkdownRenderer {
  protected readonly options: MarkdownConverterOptions
  private readonly inlineRules: readonly InlineRule[]
  /**
   * Typed by what createBlockRules returns, so a rule added there is known here without a second
   * list.
   */
  private readonly blockRules: ReturnType<MarkdownRenderer['createBlockRules']>
  /**
   * Also stands in for quotes and code when their rules are switched off.
   */
  private readonly paragraph: ParagraphRule

  constructor(options: MarkdownConverterOptions = {}) {
    // Must come first, as the methods below read the options. Overrides of them run within this
    // constructor, before a subclass has set its own fields.
    this.options = options
    this.inlineRules = this.createInlineRules()
    this.blockRules = this.createBlockRules()
    this.paragraph = new ParagraphRule(options)
  }

  /** One text for each block but a front matter, which shows nothing. */
  render(tokens: readonly MarkdownToken[]): string[] {
    // The result can be shorter than the token list, so an index into one need not fit the other.
    return tokens
      .filter(({ type }) => type !== Type.FrontMatter)
      .map((token) => {
        const html = this.renderBlock(token)
        const isIndented = this.options.showsItemDepth && token.itemDepth
        // Puts the attribute into the first tag: with depth 2, "<p data-start-line=..." becomes
        // "<p data-item-depth="2" data-start-line=...". Depth 0 adds nothing, and neither does
        // HTML that begins with something other than a tag.
        return isIndented ? html.replace(/^<\w+/, `$& data-item-depth="${token.itemDepth}"`) : html
      })
  }

  /** The body of a note within the text, as a text of its own. */
  renderNoteItemMarkdownContent(markdown: string): string {
    if (!markdown) return ''
    // With notes switched off, a marker in the body opens no further note, so this goes one level
    // deep and ends.
    const options = { ...this.options, eableNoteItemBlock: false, eableNoteItemBlockFullRender: false }
    // Names this class itself, so the overrides of a subclass do not apply to the body.
    return new MarkdownRenderer(options).render(new MarkdownTokenizer(options).tokenize(markdown.split('\n'))).join('')
  }

  protected createInlineRules(): InlineRule[] {
    const { options } = this
    // Each rule gets the output of the one before, so the order counts. Code goes first, so that
    // later rules find it inside an element and can pass it by. Pictures precede links, because
    // "![t](u)" contains "[t](u)". Bare addresses come last, when those of written links already
    // stand in tags.
    return [
      ...(options.eableHighlight || options.keepsCode ? [new InlineCodeRule(options)] : []),
      ...(options.showsPictures ? [new PictureRule()] : []),
      new StyledTextRule(options),
      new MarkdownLinkRule(),
      new BoldRule(),
      new ItalicRule(),
      new UnderlineRule(),
      new StrikeRule(),
      new IndexMarkerRule(options),
      new AutoLinkRule(),
    ]
  }

  protected createTableRule(): TableRule {
    return new TableRule(this.options)
  }

  /**
   * When true, allowed tags in the text survive escaping, and renderInline closes those left open.
   */
  protected keepsTags(): boolean {
    return this.options.eableHtmlTag === true
  }

  private createBlockRules() {
    const { options } = this
    return {
      heading: new HeadingRule(options),
      bullet: new BulletListRule(),
      numbered: new NumberedListRule(options),
      task: new TaskListRule(),
      horizontal: new HorizontalLineRule(),
      image: new ImageRule(),
      multimodal: new MultimodalRule(),
      table: this.createTableRule(),
      quote: options.eableQuote ? new QuoteRule() : undefined,
      code: options.eableCode ? new (options.eableCode2Quote ? CodeParagraphRule : CodeBlockRule)() : undefined,
      noteItem: options.eableNoteItemBlock ? new NoteItemRule(options) : undefined,
      fileUri: options.eableFileUriLine ? new FileUriRule() : undefined,
    }
  }

  private renderBlock(source: MarkdownToken): string {
    const { blockRules: rules, inlineRules } = this
    // A copy, so the token keeps its raw text and can be rendered again without being escaped
    // twice.
    const token = { ...source, text: this.renderText(source) }
    switch (token.type) {
      case Type.Heading:
        return rules.heading.render(token)
      case Type.BulletList:
        return rules.bullet.render(token)
      case Type.NumberedList:
        return rules.numbered.render(token)
      case Type.TodoList:
        return rules.task.render(token)
      case Type.Horizontal:
        return rules.horizontal.render(token)
      case Type.Image:
        return rules.image.render(token)
      case Type.Multimodal:
        return rules.multimodal.render(token)
      case Type.Table:
        return rules.table.render(token, inlineRules)
      case Type.Quote:
        return rules.quote ? rules.quote.render(token) : this.paragraph.render(token)
      case Type.Code:
        // With keepsCode the rule gets no inline rules, so "*b*" in a code block stays as typed;
        // otherwise it becomes emphasis.
        return rules.code
          ? rules.code.render(token, this.options.keepsCode ? [] : inlineRules)
          : this.paragraph.render(token)
      case Type.NoteItem:
        return rules.noteItem ? rules.noteItem.render(this.prepareNoteItemFullRender(token)) : ''
      case Type.FileMdItem:
        return rules.fileUri ? rules.fileUri.render(token) : ''
      default:
        return this.paragraph.render(token)
    }
  }

  private renderText({ type, text: source }: MarkdownToken): string {
    // Both go to their rules raw, without escaping or inline markup.
    if (type === Type.NoteItem || type === Type.FileMdItem) return source
    // of a text with Windows line ends
    const text = source.endsWith('\r') ? source.slice(0, -1) : source
    // A formula is escaped but meets no inline rule, or the signs in "a_1 *b*" would be taken for
    // emphasis.
    if (type === Type.Paragraph && isFormula(source)) return escapeHtmlText(text)
    // a title stands in an attribute
    if (type === Type.Image || type === Type.Multimodal) return escapeHtmlText(text)
    // An empty text is returned as it is and runs through no rule.
    return text && renderInline(text, this.inlineRules, this.keepsTags())
  }

  private prepareNoteItemFullRender(token: NoteItemToken): NoteItemToken {
    if (this.options.eableNoteItemBlockFullRender !== true) return token
    const renderedContentHtml = this.renderNoteItemMarkdownContent(token.content.rawContent)
    // Copies the token and its content, so the original holds no rendered HTML.
    return { ...token, content: { ...token.content, isFullRendered: true, renderedContentHtml } }
  }
}
