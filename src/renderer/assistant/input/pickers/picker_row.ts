import type { ComposerAttachment } from '../attachments/composer_attachments.ts'

/** One line of a picker's tree. */
export interface PickerRow {
  readonly key: string
  readonly kind: 'folder' | 'note' | 'document'
  readonly id: string
  readonly name: string
  /** 0 at the top. */
  readonly level: number
  readonly expanded?: boolean
  readonly hasChildren?: boolean
  /** What the row's icon shows. */
  readonly icon?: Pick<ComposerAttachment, 'type' | 'name' | 'sourceType'>
}

export type RowCheck = 'checked' | 'inherited' | 'unchecked' | 'blocked'

export const limitText = (limit: number): string => `最多可选择 ${limit} 个文件/笔记/文件夹`

export function toggled(ids: ReadonlySet<string>, id: string): ReadonlySet<string> {
  const next = new Set(ids)
  if (!next.delete(id)) next.add(id)
  return next
}
