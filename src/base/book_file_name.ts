import { Constants } from './constants.ts'
import { utf8Length } from './utils/string_utils.ts'

/** File systems allow 255 bytes; a download adds its own ending for a while. */
const LONGEST_NAME_BYTES = 240
const REPLACED = /[\\/:*?"<>|\p{Cc}\p{Bidi_Control}]/gu

const OFFICE_KINDS: readonly string[] = Constants.officeReg

export const isOfficeFile = (extension: string): boolean => OFFICE_KINDS.includes(extension.toLowerCase())

/** Office documents keep their names on disk, where other programs show them; books have those of their objects. */
export function bookLocalFileName(name: string, objectName: string, extension: string): string {
  const own = name.trim()
  if (!isOfficeFile(extension) || !own) return diskName(objectName || name)
  // the system chooses the program by the ending, which names from other devices may lack
  const hasEnding = own.toLowerCase().endsWith(`.${extension.toLowerCase()}`)
  return diskName(hasEnding ? own : `${own}.${extension}`)
}

function diskName(name: string): string {
  const safe =
    name
      .trim()
      .replace(REPLACED, '_')
      .replace(/^\.+$/, '_')
      .replace(/[. ]+$/, '') || '_'
  const dot = safe.lastIndexOf('.')
  const ending = dot > 0 && safe.length - dot <= 10 ? safe.slice(dot) : ''
  const stem = Array.from(safe.slice(0, safe.length - ending.length))
  while (utf8Length(stem.join('') + ending) > LONGEST_NAME_BYTES) stem.pop()
  return stem.join('') + ending
}
