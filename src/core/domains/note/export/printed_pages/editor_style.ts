import { join } from 'node:path'
import {
  type Declarations,
  declarationsText,
  EDITOR_STYLE_PROPERTIES,
  type EditorConfig,
  type EditorStyleMap,
  REPORT_STYLE,
  WENKAI,
} from '../../../../../base/editor_style.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { readWholeFile } from '../../../../../base/node/whole_file.ts'
import { fieldsOfJson } from '../../../../../base/read_values.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'
import type { WordLook } from '../docx_gen/word_document.ts'

export const reportStyle = (): string => inAttribute(REPORT_STYLE)

/** The look of a text note as CSS declarations. */
export async function getEditorStyle(extContent: unknown): Promise<string> {
  const declarations = Object.entries(await chosenStyle(extContent)).map(([key, value]) => {
    const [property, read] = EDITOR_STYLE_PROPERTIES[key as keyof EditorStyleMap]
    return [property, read(String(value))]
  })
  return inAttribute(Object.fromEntries(declarations))
}

/** Word knows a face for handwriting and one for print. */
export async function wordLook(extContent: unknown, isReport: boolean): Promise<WordLook> {
  const { JmqSetFontFamily: family = WENKAI, JmqMarginNum: margin = 0 } = isReport ? {} : await chosenStyle(extContent)
  const isHandwritten = !isReport && family.includes(WENKAI)
  return { font: isHandwritten ? '楷体' : '微软雅黑', paragraphGap: 10 * (Number(margin) || 0) }
}

/** What the user has set for notes of this note's style. */
async function chosenStyle(extContent: unknown): Promise<Partial<EditorStyleMap>> {
  const stored = await readWholeFile(join(UserContext.getInstance().cachePath, 'editorConfig'))
  const config: Partial<EditorConfig> = fieldsOfJson(stored?.toString())
  const { mceStyle } = fieldsOfJson(extContent)
  const style = { 1: 'official', 2: 'elegant' }[String(mceStyle)] ?? config.chosen ?? 'official'
  const settings = Object.entries(fieldsOf(fieldsOf(config)[style]))
  return Object.fromEntries(settings.filter(([key]) => Object.hasOwn(EDITOR_STYLE_PROPERTIES, key)))
}

const inAttribute = (style: Declarations): string => declarationsText(style).replaceAll('"', "'")
