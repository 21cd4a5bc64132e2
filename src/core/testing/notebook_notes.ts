/** Notes that only a notebook makes, each with one text and one star. */
import { randomUUID } from 'node:crypto'
import type { RunningCloud } from '../../../dev/cloud/cloud.ts'
import { NOTE_TYPE } from '../../base/constants.ts'
import { newContent } from '../domains/note/shared/mixture_pages.ts'

/** The block that holds the text of a handwritten note. */
export const TEXT_BLOCK = 1
/**
 * One builder per note type, each putting the text file's name and the star where that type keeps
 * them. The keys also make up `NotebookType`, so a new type needs only an entry here.
 */
const CONTENTS = {
  [NOTE_TYPE.COMPLEX]: (file: string, star: object) => {
    const block = {
      id: TEXT_BLOCK,
      name: 'text',
      type: 2,
      extendType: 0,
      specialType: 0,
      src: { 'transfer.txt': file },
    }
    return { version: 2, pages: [{ id: 1, name: '1', src: {}, nimbleStarInfoList: [star], blocks: [block] }] }
  },
  [NOTE_TYPE.RECORD]: (file: string, star: object) => ({
    version: 2,
    text: { onlineTransferTextPath: file },
    audio: {},
    record: { pageList: [{ imageList: [], nimbleItems: [star] }] },
  }),
  [NOTE_TYPE.MIXTURE]: (file: string, star: object) => {
    // The pages get id 1 because the star made in `makeOnNotebook` names page 1.
    const content = newContent(Date.now(), file)
    return { ...content, pages: content.pages.map((page) => ({ ...page, id: 1, nimbleInfoList: [star] })) }
  },
} as const
export type NotebookType = keyof typeof CONTENTS

/** What a recording says, as its file has it. */
export const transcriptOf = (text: string): string => JSON.stringify([{ content: text }])

/** Gives the note's id. */
export async function makeOnNotebook(
  cloud: RunningCloud,
  userId: string,
  type: NotebookType,
  noteName: string,
  text: string,
): Promise<string> {
  // The name is random, so notes of one user never share a file. A `MIXTURE` note's text goes into
  // a `.bin`, the others' into a `.txt`.
  const file = `${randomUUID()}.${type === NOTE_TYPE.MIXTURE ? 'bin' : 'txt'}`
  // Stored before the note is created, so that the note never names a file that is not there yet.
  // A recording's file holds JSON: "hi" becomes `[{"content":"hi"}]`.
  await cloud.objects.put(userId, 'attachment', file, type === NOTE_TYPE.RECORD ? transcriptOf(text) : text)
  const flags = { isSelect: false, isDelete: false, attention: false, delete: false }
  // The star's text is the note's name, not its `text`, so the two can be told apart if they
  // differ.
  const star = { id: 1, type: 0, content: noteName, pageId: 1, index: 0, updateTime: Date.now(), ...flags }
  const content = JSON.stringify(CONTENTS[type](file, star))
  return cloud.control.createNote({ userId, note: { type, noteName }, content: { content } }).noteId
}
