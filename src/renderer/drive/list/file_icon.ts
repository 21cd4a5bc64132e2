import type { IconName } from '../../icons/ai_svg.ts'
import type { CloudFile } from '../cloud_apis.ts'

const ICONS: Readonly<Record<string, IconName>> = {
  dir: 'SVG_driveFolder',
  word: 'SVG_driveWord',
  excel: 'SVG_driveExcel',
  ppt: 'SVG_drivePpt',
  pdf: 'SVG_drivePdf',
  txt: 'SVG_driveText',
  ...Object.fromEntries(['epub', 'mobi', 'azw3'].map((kind) => [kind, 'SVG_driveBook'])),
  ...Object.fromEntries(['jpg', 'jpe', 'jpeg', 'png'].map((kind) => [kind, 'SVG_driveImage'])),
}

export const fileIcon = ({ docType = '' }: CloudFile): IconName | '' => ICONS[docType.toLowerCase()] ?? ''
