import type { NoteEditor } from '../types.ts'

/** From this many blocks on, laying out the whole note is felt as a pause. */
const MANY_BLOCKS = 300

/**
 * The notes' font comes in two hundred slices, each loaded when one of its characters first appears, and the browser
 * lays out the whole note again for each. So the first long note has them all loaded and put in place in one step.
 */
export function setupWholeFont(editor: NoteEditor): void {
  const check = () => {
    if (editor.getBody().childElementCount < MANY_BLOCKS) return
    editor.off('SetContent input', check)
    editor.fontLoading = loadAllSlices(editor.getDoc()).catch((error: unknown) =>
      console.warn('[editor] the font goes on being loaded slice by slice', error),
    )
  }
  editor.on('SetContent input', check)
}

async function loadAllSlices(frame: Document): Promise<void> {
  const rules = [...frame.querySelectorAll('style')]
    .flatMap(({ sheet }) => [...(sheet?.cssRules ?? [])])
    .filter((rule): rule is CSSFontFaceRule => rule.cssText.startsWith('@font-face'))
  // A face that belongs to no document loads without a layout.
  const faces = await Promise.all(rules.map((rule) => faceOf(rule).load()))
  for (const rule of rules) {
    const sheet = rule.parentStyleSheet
    sheet?.deleteRule([...sheet.cssRules].indexOf(rule))
  }
  for (const face of faces) frame.fonts.add(face)
}

function faceOf({ style }: CSSFontFaceRule): FontFace {
  const value = (name: string) => style.getPropertyValue(name)
  return new FontFace(value('font-family').replaceAll('"', ''), value('src'), {
    weight: value('font-weight'),
    unicodeRange: value('unicode-range'),
  })
}
