import { NOTE_TYPE } from '../../../../base/constants.ts'
import { formatComplexNote } from '../../../../base/format-complex-note.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import type { NoteJson } from '../../../../base/model/note_model.ts'

/** The stored names of a note's recordings, in the order in which the note has them. Fails for a note without any. */
export function soundFilesOf({ type, content }: NoteJson): string[] {
  const note = fieldsOf(content)
  switch (type) {
    case NOTE_TYPE.RECORD:
      return named([fieldsOf(note['audio'])['audioPath']], '原始音频文件不存在')
    case NOTE_TYPE.MIXTURE:
      return named([fieldsOf(note['audioSrc'])['audio.opus']], 'No Audio Content')
    case NOTE_TYPE.COMPLEX: {
      const blocks = formatComplexNote(content).pages.flatMap((page) => page.blocks)
      return named(
        blocks.map(({ _audio }) => _audio?.opus),
        '该写作中不包含音频',
      )
    }
    default:
      throw new Error('文字笔记不支持导出音频')
  }
}

function named(names: readonly unknown[], failure: string): string[] {
  const found = names.filter((name): name is string => typeof name === 'string' && name !== '')
  if (!found.length) throw new Error(failure)
  return found
}
