import type { DomNode } from '../dom.ts'
import { BoldRule, ItalicRule, StrikeRule, UnderlineRule } from '../markdown/inline/emphasis_rules.ts'
import { protectReferences } from '../markdown/inline/escape_html.ts'
import { IndexMarkerRule } from '../markdown/inline/index_marker_rule.ts'
import { StyledTextRule } from '../markdown/inline/styled_text_rule.ts'
import { MarkdownRenderer } from '../markdown/markdown_renderer.ts'
import { MarkdownSerializer, standsByList } from '../markdown/markdown_serializer.ts'
import { MarkdownTokenizer } from '../markdown/markdown_tokenizer.ts'
import { CodeBlockRule } from '../markdown/rules/code_rules.ts'
import { HeadingRule, HorizontalLineRule, QuoteRule } from '../markdown/rules/line_rules.ts'
import { BulletListRule, NumberedListRule } from '../markdown/rules/list_rules.ts'
import { ImageRule, MultimodalRule } from '../markdown/rules/object_rules.ts'
import type { TableRule } from '../markdown/rules/table_rule.ts'
import type { InlineRule, MarkdownBlockRule } from '../markdown/tokens.ts'
import { PAGE_LOAD_OPTIONS } from './page_text_options.ts'
import {
  IndentedCodeRule,
  PageInlineCodeRule,
  PageTableRule,
  PageTaskListRule,
  serializePageElement,
} from './page_text_rules.ts'
import { hideTypedSigns, writeTypedSigns } from './typed_signs.ts'

export class PageTextTokenizer extends MarkdownTokenizer {
  protected override createTableRule(): TableRule {
    return new PageTableRule(this.options)
  }

  protected override createRules(table: TableRule | undefined): MarkdownBlockRule[] {
    const { options } = this
    return [
      new HeadingRule(options),
      new PageTaskListRule(),
      new HorizontalLineRule(),
      new BulletListRule(),
      new NumberedListRule(),
      new ImageRule(),
      ...(options.eableQuote ? [new QuoteRule()] : []),
      new MultimodalRule(),
      ...(table ? [table] : []),
      ...(options.eableCode ? [new CodeBlockRule(), new IndentedCodeRule(options)] : []),
    ]
  }
}

export class PageTextRenderer extends MarkdownRenderer {
  protected override createInlineRules(): InlineRule[] {
    const { options } = this
    return [
      ...(options.eableHighlight ? [new PageInlineCodeRule(options)] : []),
      new StyledTextRule(options),
      new BoldRule(),
      new ItalicRule(),
      new UnderlineRule(),
      new StrikeRule(),
      new IndexMarkerRule(options),
    ]
  }

  protected override createTableRule(): TableRule {
    return new PageTableRule(this.options)
  }

  protected override keepsTags(): boolean {
    return false
  }
}

/** Writes a notebook page's text layer back. */
export class PageTextSerializer extends MarkdownSerializer {
  private readonly reader = new PageTextTokenizer(PAGE_LOAD_OPTIONS)

  protected override finish(text: string): string {
    const kindOf = (line: string) => this.reader.tokenize([line], 1)[0]?.type
    return text
      .split('\n')
      .map((line) => writeTypedSigns(line, kindOf))
      .join('\n')
  }

  protected override createTagRules(): MarkdownBlockRule[] {
    return [new HorizontalLineRule()]
  }

  protected override createInlineSerializer() {
    return serializePageElement
  }

  protected override isTransparentRenderGroup(): boolean {
    return false
  }

  protected override isLayout(node: DomNode): boolean {
    return !node.textContent?.trim() && standsByList(node)
  }

  /** The editor shows runs of blanks by hard ones; the page has plain ones. */
  protected override writeText(node: DomNode): string {
    return hideTypedSigns(protectReferences((node.textContent ?? '').replaceAll('\u00A0', ' ')))
  }
}
