import { isRecord } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import { DEFAULT_FONT, storeFontOptions } from '../../shared/font_options.ts'
import { getShell } from '../../shared/page_shell.ts'

/** The fonts to choose from. The system's are asked for once, and offered from the next window on. */
export function readFonts(): string[] {
  const stored = pageStorage.getJson('fontOptions')
  const names = Array.isArray(stored)
    ? stored.flatMap((one) => (isRecord(one) && typeof one['label'] === 'string' ? [one['label']] : []))
    : []
  if (names.length) return names
  void storeFontOptions(() => getShell<'reader_api'>().getFonts())
  return [DEFAULT_FONT]
}
