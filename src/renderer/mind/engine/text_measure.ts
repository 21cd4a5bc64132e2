import { MindMapOptions } from './options.ts'
import { fontOf, type LevelStyle } from './theme.ts'

const IDEOGRAPHS = /[\u4e00-\u9fff]/g
const graphemes = new Intl.Segmenter()

/** Measures and wraps the texts of one map. */
export class TextMeasure {
  private readonly contexts = new Map<LevelStyle, CanvasRenderingContext2D | null>()

  /**
   * An ideograph is as wide as the font is high, in any font. Leaving them out spares loading the font's slices for
   * the nodes that are not in view.
   */
  width(text: string, style: LevelStyle): number {
    const others = text.replace(IDEOGRAPHS, '')
    const measured = others ? (this.contextFor(style)?.measureText(others).width ?? 0) : 0
    return measured + (text.length - others.length) * style.fontSize
  }

  /** The lines of a text, broken at any character where they would pass the wrap width less one character. */
  wrap(text: string, style: LevelStyle): string[] {
    const room = MindMapOptions.textAutoWrapWidth - style.fontSize
    return text.split('\n').flatMap((line) => {
      if (this.width(line, style) <= room) return [line]
      const pieces: string[] = []
      let piece = ''
      for (const { segment } of graphemes.segment(line)) {
        if (this.width(piece + segment, style) <= room) piece += segment
        else {
          pieces.push(piece)
          piece = segment
        }
      }
      return [...pieces, piece]
    })
  }

  private contextFor(style: LevelStyle): CanvasRenderingContext2D | null {
    const known = this.contexts.get(style)
    if (known !== undefined) return known
    const context = document.createElement('canvas').getContext('2d')
    if (context) Object.assign(context, { font: fontOf(style), textRendering: 'geometricPrecision' })
    this.contexts.set(style, context)
    return context
  }
}

/** Resolves when the slices of the style's font for this text are there, or have failed. */
export async function loadFont(style: LevelStyle, text: string): Promise<void> {
  // Without its font a text is drawn in the next one of the family.
  await document.fonts.load(fontOf(style), text).catch(() => [])
}
