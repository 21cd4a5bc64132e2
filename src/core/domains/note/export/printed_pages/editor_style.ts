import { join } from 'node:path'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { readWholeFile } from '../../../../../base/node/whole_file.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'

/** What each setting of the editor means for the page. */
const DECLARATIONS: Readonly<Record<string, (value: string) => string>> = {
  JmqH1FontSize: (value) => `--h1-fontsize: ${value}px;`,
  JmqH2FontSize: (value) => `--h2-fontsize: ${value}px;`,
  JmqH3FontSize: (value) => `--h3-fontsize: ${value}px;`,
  JmqLineheight: (value) =>
    `--custom-font-size: 16px;--list-line-height: ${Number(value) < 1.5 ? 1.5 : value};--custom-line-height: ${value};`,
  JmqMarginNum: (value) => `--margin-block: ${value};`,
  JmqPFontSize: (value) => `font-size: ${value}px;`,
  JmqSetFontFamily: (value) => `font-family: ${value};`,
  JmqTextindent: (value) => `--p-indent: ${value}em;`,
  JmqHeaderColor: (value) => `--header-color: ${value};`,
}

/** The look that the user has chosen for text notes of this note's style, as CSS declarations. */
export async function getEditorStyle(extContent: unknown): Promise<string> {
  const presets = fieldsOf(parsed(await readWholeFile(join(UserContext.getInstance().cachePath, 'editorConfig'))))
  const { mceStyle } = fieldsOf(typeof extContent === 'string' ? parsed(extContent) : extContent)
  const isOfficial = !mceStyle || mceStyle === '1' || mceStyle === 1
  const preset = fieldsOf(presets[isOfficial ? 'official' : 'elegant'])
  return Object.entries(preset)
    .map(([key, value]) => (Object.hasOwn(DECLARATIONS, key) ? DECLARATIONS[key]?.(String(value)) : ''))
    .join('')
}

function parsed(json: Buffer | string | undefined): unknown {
  try {
    return JSON.parse(String(json ?? ''))
  } catch {
    return undefined // the note then has the usual look
  }
}
