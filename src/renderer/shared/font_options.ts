import { pageStorage } from '../../base/page_storage.ts'

export const DEFAULT_FONT = 'PingFang SC, Microsoft YaHei'

/** Stores the installed fonts, from which the book reader offers its choice. */
export async function storeFontOptions(getFonts: () => Promise<string[]>): Promise<void> {
  try {
    const installed = (await getFonts()).toReversed().filter((name) => name !== DEFAULT_FONT)
    const options = [DEFAULT_FONT, ...installed].map((name) => ({ label: name, value: name }))
    pageStorage.setJson('fontOptions', options)
  } catch (error) {
    shell.logger.warn('[fonts] the list of fonts stays as it was', error)
  }
}
