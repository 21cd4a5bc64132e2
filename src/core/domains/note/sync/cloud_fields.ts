import type { NoteListRecord } from '../../../../base/model/note_model.ts'

const TEXTS = ['type', 'noteName', 'summary', 'userId', 'version', 'tagIds', 'dir', 'dirName', 'oldNoteId'] as const
const NUMBERS = [
  'createTime',
  'updateTime',
  'syntime',
  'protime',
  'isTop',
  'topTime',
  'isDel',
  'appDel',
  'isEncrypt',
  'wavTime',
] as const satisfies readonly (keyof NoteListRecord)[]

type CloudFields = Partial<Pick<NoteListRecord, (typeof TEXTS)[number] | (typeof NUMBERS)[number]>>

/** What a cloud record says of a note's list entry, in the types of the list; what it leaves out stays as it is. */
export function cloudFields(record: Readonly<Record<string, unknown>>): CloudFields {
  const texts = TEXTS.flatMap((name) => {
    const value = record[name]
    return typeof value === 'string' || typeof value === 'number' ? [[name, String(value)]] : []
  })
  const numbers = NUMBERS.flatMap((name) => {
    const value = record[name]
    const number = value === '' || value === null || value === undefined ? NaN : Number(value)
    return Number.isFinite(number) ? [[name, number]] : []
  })
  return Object.fromEntries([...texts, ...numbers]) as CloudFields
}

/** Placeholder for an unknown cloud time: any real one counts as newer. */
export const UNSEEN = 1

/** A cloud time; 0 for anything that is none. */
export const cloudTime = (value: unknown): number => Number(value) || 0
