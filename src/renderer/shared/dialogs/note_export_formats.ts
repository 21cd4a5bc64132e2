import { NOTE_TYPE } from '../../../base/constants.ts'
import { isPdfExportOff } from '../../../base/env.ts'
import { EXPORT_FORMATS, type ExportFormat, RECORD_VIEW } from '../main_config/main.config.ts'

/** The formats in which a note of this kind can be exported here. */
export function exportFormatsOf(type: string | undefined, withoutPdf = isPdfExportOff): readonly ExportFormat[] {
  if (!type || !Object.hasOwn(EXPORT_FORMATS, type)) return []
  const formats: readonly ExportFormat[] =
    type === NOTE_TYPE.RECORD
      ? EXPORT_FORMATS[type][RECORD_VIEW.RECORDING]
      : EXPORT_FORMATS[type as Exclude<keyof typeof EXPORT_FORMATS, typeof NOTE_TYPE.RECORD>]
  return withoutPdf ? formats.filter(({ value }) => value !== 'pdf') : formats
}
