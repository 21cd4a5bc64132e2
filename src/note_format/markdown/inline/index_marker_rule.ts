/*
 * Replaces bracketed source numbers in text with empty spans that carry them in `data-index`, if
 * the option is on. Tags pass through unchanged, so brackets within attributes survive.
 */
import type { MarkdownConverterOptions } from '../options.ts'
import type { InlineRule } from '../tokens.ts'
import { splitTags } from './tags.ts'

const MARKER = /\[([\d.-]+(?:,[\d.-]+)*)\]/g

/** "[1,2]" names the sources of a sentence. */
export class IndexMarkerRule implements InlineRule {
  private readonly options: MarkdownConverterOptions

  constructor(options: MarkdownConverterOptions) {
    this.options = options
  }

  render({ text }: { readonly text: string }): string {
    if (!this.options.eableIndexing || !text.includes('[')) return text
    return splitTags(text)
      .map((part, index) => (index % 2 ? part : part.replace(MARKER, renderMarker)))
      .join('')
  }
}

function renderMarker(marker: string, numbers: string): string {
  // The pattern also accepts `[-]` or `[...]`, which have no digit and stay text.
  return /\d/.test(numbers) ? `<span class="jmq-index" data-index='${numbers}'></span>` : marker
}
