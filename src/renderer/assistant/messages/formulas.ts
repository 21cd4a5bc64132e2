import { formulasToWords } from '../../editor/model/formulas.ts'

/** Code, which stays as it is, or a formula. A dollar before a blank or a price opens none. */
const CODE_OR_FORMULA =
  /^[ \t]*(`{3,}|~{3,})[^]*?(?:^[ \t]*\1.*$|$(?![^]))|(`+)(?!`)[^]*?[^`]\2(?!`)|\$\$([^]+?)\$\$|\\\[([^]+?)\\\]|\\\(([^]+?)\\\)|\$(?![\s$])([^$\n]*[^\s$])\$(?!\d)/gm

/** A note has no formulas: it gets the words that a reader would type, such as "a²+b²=c²". */
export async function spellFormulas(markdown: string): Promise<string> {
  if (!/\$|\\[([]/.test(markdown)) return markdown
  // without it the text is still worth keeping
  const module = await import('katex').catch(() => undefined)
  if (!module) return markdown
  const { default: katex } = module
  return markdown.replace(CODE_OR_FORMULA, (whole, _fence, _tick, ...groups: (string | undefined)[]) => {
    const source = groups.slice(0, 4).find((one) => typeof one === 'string')
    return source === undefined ? whole : (wordsOf(source) ?? whole)
  })

  function wordsOf(source: string): string | undefined {
    try {
      const html = formulasToWords(katex.renderToString(source, { output: 'mathml' }))
      return new DOMParser().parseFromString(html, 'text/html').body.textContent ?? undefined
    } catch {
      return undefined // what it cannot read stays as its source
    }
  }
}
