import { pageStorage } from '../../base/page_storage.ts'
import storag from '../../base/utils/storage_utils.ts'
import { keepOnDisk } from './keep_on_disk.ts'

/**
 * What was typed into a box and not sent yet, kept for the account's next start: the page can end at any key, with the
 * login or in a crash. A box that stands in several places has a text for each.
 */
export function unsentText(
  box: 'question' | 'question_files' | 'refused_question' | 'station' | 'todo' | 'new_note' | 'early_words',
  place = '',
) {
  const key = ['unsent', box, storag.getUserId(), ...(place ? [place] : [])].join('_')
  return {
    read: (): string => pageStorage.getText(key) ?? '',
    keep: (text: string): void => {
      try {
        if (text) pageStorage.setText(key, text)
        else pageStorage.remove(key)
        keepOnDisk(key, text)
      } catch (error) {
        shell.logger.error(`[unsent_text] the ${box} has no backup`, error)
      }
    },
  }
}
