import { type FunctionalComponent, h } from 'vue'
import { fileAddress } from '../../../base/utils/path_text.ts'
import { AiSvg, type IconName } from '../../icons/ai_svg.ts'
import { MentraVidiIcon, type MentraVidiIconName } from '../../icons/mentra_vidi_icon.ts'
import { getNoteTypeIcon } from '../../shared/utils/common_utils.ts'
import { resolveAttachmentKind, resolveAttachmentNoteType } from './message_references.ts'

const FILE_ICONS: readonly (readonly [MentraVidiIconName, RegExp])[] = [
  ['image', /^(?:png|jpe?g|gif|webp|bmp|svg|avif|ico)$/],
  ['pdf', /^pdf$/],
  ['excel', /^(?:xlsx?|csv)$/],
  ['word', /^docx?$/],
  ['ppt', /^pptx?$/],
  ['file-text', /^(?:txt|md|markdown|json)$/],
]

interface Named {
  readonly name: string
  readonly path?: string
}

/** What kind of thing is attached; of a picture, the picture itself. */
export const AttachmentIcon: FunctionalComponent<{ attachment: Named }> = ({ attachment }) => {
  const kind = resolveAttachmentKind(attachment)
  if (kind === 'folder') return h(MentraVidiIcon, { name: 'folder' })
  const noteIcon = getNoteTypeIcon(resolveAttachmentNoteType(attachment)) as IconName | ''
  if (kind !== 'file') return noteIcon ? h(AiSvg, { name: noteIcon }) : h(MentraVidiIcon, { name: 'note' })
  const { name, path = '' } = attachment
  const extension = /\.([a-z\d]+)$/i.exec(path || name)?.[1]?.toLowerCase() ?? ''
  const icon = FILE_ICONS.find(([, extensions]) => extensions.test(extension))?.[0] ?? 'file'
  if (icon !== 'image' || !path) return h(MentraVidiIcon, { name: icon })
  return h('img', { src: fileAddress(path), alt: '', draggable: false })
}
AttachmentIcon.props = ['attachment']
