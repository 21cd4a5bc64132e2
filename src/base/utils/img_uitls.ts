import { isBareName } from '../outside_names.ts'
import { dropEscapedLineBreaks } from '../stored_html.ts'
import { fileAddress, type PathRules } from './path_text.ts'

/**
 * A note's stored HTML with its pictures taken from `folder`, the note's resource folder. `stamp` keeps a changed
 * picture from coming out of the page's cache.
 */
export function replaceImg(html: string, folder: string, stamp: string | number, paths: PathRules): string {
  return dropEscapedLineBreaks(html.replace(/\\"/g, '"').replace(/\\\\\n/g, ''))
    .replace(/&ldquo;/g, '\u201c')
    .replace(/&rdquo;/g, '\u201d')
    .replace(/&nbsp;/g, ' ')
    .replace(/&zwnj;/g, '')
    .replace(/<img[^>\n]*>/gi, (tag) => {
      const name = /\sdata-mce-jmq-id\s*=\s*(?:"([^"]+)"|'([^']+)'|([^\s"'>]+))/i.exec(tag)?.slice(1).find(Boolean)
      if (!name) return tag
      // a name that leaves the folder stands for no picture of this note
      const source = isBareName(name) ? `${fileAddress(paths.join([folder, name]))}?t=${stamp}` : ''
      return tag.replace(
        /(\s)src\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/i,
        (_all, space: string) => `${space}src="${source}"`,
      )
    })
}
