import faces from '@fontsource-variable/noto-sans-sc/index.css?inline'

/** The notebook's font under the name by which pages ask for it, so that lines break alike on every computer. */
export const fontFaces = faces.replaceAll('Noto Sans SC Variable', 'NotoSansCJKsc')

let style: HTMLStyleElement | undefined

export function installPageFont(): void {
  if (style) return
  style = document.head.appendChild(document.createElement('style'))
  style.append(fontFaces)
}

/** The faces that hold this text, with their files inside. All hundred slices would take seconds to draw. */
export async function embeddedFaces(text: string): Promise<string> {
  const ranges = new Set((await document.fonts.load('1em NotoSansCJKsc', text)).map((face) => face.unicodeRange))
  const rules = [...(style?.sheet?.cssRules ?? [])].filter(
    (rule) => rule instanceof CSSFontFaceRule && ranges.has(rule.style.getPropertyValue('unicode-range')),
  )
  const embedded = rules.map(async ({ cssText }) => {
    const address = /url\("(.*?)"\)/.exec(cssText)?.[1] ?? ''
    const bytes = await (await fetch(address)).bytes()
    return cssText.replace(
      address,
      `data:font/woff2;base64,${btoa(Array.from(bytes, (byte) => String.fromCodePoint(byte)).join(''))}`,
    )
  })
  return (await Promise.all(embedded)).join('\n')
}
