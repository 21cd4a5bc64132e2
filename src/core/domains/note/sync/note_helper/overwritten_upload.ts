/** Compares the content of a note with another one that the cloud has. */
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { NOTE_TYPE } from '../../../../../base/constants.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { PAGE_HEADER } from '../../../../../base/model/mixture_note_model.ts'
import type { NoteJson, StoredNote } from '../../../../../base/model/note_model.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { removeLeftover } from '../../../../../base/node/whole_file.ts'
import { OVERLAP_MS } from '../../../../platform/dao/own_changes.ts'
import { NoteDao } from '../../repo/note_dao.ts'
import { type CloudNoteDetail, contentOf } from '../../service/note_service.ts'
import { ADDED, writtenOn } from '../../shared/written_on.ts'
import { digestOfWritten, writtenIn } from '../../shared/written_words.ts'
import { isHollowDetail } from '../hollow_detail.ts'
import { makeResourceFolder } from './download_plan.ts'
import { NoteDownloadHelper } from './note_download_helper.ts'

const TEXT_FILE = /\.(?:txt|json|bin)$/i
/** Pictures and sound: a text that shows one of them names it. */
const OTHER_FILE = /\.(?:png|jpe?g|bmp|opus)$/i

/**
 * Who has written in the note since this computer and the cloud had the same content. Only "both" is a conflict; with
 * "here" the newer content of the cloud can be replaced.
 */
export async function whoHasWritten(noteId: string, newer: CloudNoteDetail): Promise<'here' | 'there' | 'both'> {
  const here = await NoteDao.getInstance().getNoteJson(noteId, false)
  if (!here?.unsentEdit || digestOfWritten(here) === here.sentWords) return 'there'
  // Of texts the cloud keeps both, whatever it has.
  if (here.type !== NOTE_TYPE.RICH) requireContent(newer)
  if (isHollowDetail(newer, here.type)) return 'both'
  const isUntouched = hasSentWords(newer, here.type, here.sentWords)
  return isUntouched || (await isSameContent(noteId, newer)) ? 'here' : 'both'
}

/** Whether nobody has written in the cloud's content since its digest was taken. */
export const hasSentWords = (newer: CloudNoteDetail, type: string, sentWords: string | undefined): boolean =>
  (type === NOTE_TYPE.RICH || newer['content'] !== undefined) &&
  !isHollowDetail(newer, type) &&
  digestOfWritten(noteIn(newer, type)) === sentWords

/**
 * Whether the cloud's content has taken the place of one that was sent from here, and lacks some of its words. No check
 * before an upload sees another one that is under way, and the later one replaces the earlier. Whoever sent the earlier
 * one notices when he takes in the later one.
 */
export async function isUploadLost(
  { noteId, type, syntime = 0, pulledSyntime }: StoredNote,
  newerTime: number,
  readNewer: () => CloudNoteDetail | Promise<CloudNoteDetail>,
): Promise<boolean> {
  if (!syntime || newerTime <= syntime) return false
  const { unsentEdit, recordCopy, content } = (await NoteDao.getInstance().getReadableNoteJson(noteId)) ?? {}
  // What was sent is later than what it was written on, also when a full or damaged disk has taken it from the list.
  const sent = recordCopy && !unsentEdit ? Math.max(syntime, (recordCopy.syntime ?? 0) + 1) : syntime
  if (sent === pulledSyntime) return false
  const detail = await readNewer()
  // Of a deleted note the cloud may have no content any more.
  const there = isHollowDetail(detail, type) ? undefined : contentOf(detail)
  const known = writtenOn(there)
  // A notebook does not tell what its writer knew: he had seen the upload, unless he was this fast.
  if (known === undefined ? newerTime - sent > OVERLAP_MS : known >= sent) return false
  return !(await containsWords(noteId, there, content))
}

/** Whether the newer content is the one that is here: the same version may have been restored on two computers. */
async function isSameContent(noteId: string, newer: CloudNoteDetail): Promise<boolean> {
  requireContent(newer)
  const dao = NoteDao.getInstance()
  const stored = await dao.getReadableNoteJson(noteId)
  if (isHollowDetail(newer, stored?.type)) return false
  if (stored?.type === NOTE_TYPE.RICH) return writtenIn(stored) === writtenIn(noteIn(newer, stored.type))
  const [here, there] = [withoutFiles(stored?.content), withoutFiles(contentOf(newer))]
  if (here.rest !== there.rest) return false
  for (const [place, name] of here.files.entries()) {
    const other = there.files[place] ?? ''
    if (name === other) continue
    const text = await readText(dao.resourcePath(noteId, name))
    if (!text || text !== (await download(noteId, other))) return false
  }
  return true
}

/** The list of notes, which answers for a refused detail, has no contents. */
export function requireContent(newer: CloudNoteDetail): void {
  if (newer['content'] === undefined) throw new Error('the cloud does not give the newer content')
}

/** The cloud's content as it would be stored here. */
function noteIn(detail: CloudNoteDetail, type: string): NoteJson {
  const content = contentOf(detail)
  return type === NOTE_TYPE.RICH ? { ...fieldsOf(content), ...detail, type } : { type, content }
}

/** The names of the text files apart from the rest: the same text has another name on each computer. */
function withoutFiles(content: unknown): { readonly files: readonly string[]; readonly rest: string } {
  const files: string[] = []
  const rest = JSON.stringify(fieldsOf(content), (field, value: unknown) => {
    if (ADDED.test(field)) return undefined
    if (typeof value !== 'string' || !isTextFile(value)) return value
    files.push(value)
    return ''
  })
  return { files, rest }
}

/** Whether the content `whole` holds all words of `part`. Files that only `part` names are here, the others in the cloud. */
export async function containsWords(noteId: string, whole: unknown, part: unknown): Promise<boolean> {
  const [there, here] = [stringsIn(whole), stringsIn(part)]
  const [ofThere, ofHere] = [new Set(there), new Set(here)]
  const dao = NoteDao.getInstance()
  const own = here.filter((text) => !ofThere.has(text) && !(isBareName(text) && OTHER_FILE.test(text)))
  const read = async (text: string) =>
    isTextFile(text) ? stringsOf(await readText(dao.resourcePath(noteId, text))) : [text]
  const ownTexts = await Promise.all(own.map(read))
  const names = there.filter((text) => isTextFile(text) && !ofHere.has(text))
  const theirTexts = await Promise.all(names.map(async (name) => stringsOf(await download(noteId, name))))
  const theirs = [...there, ...theirTexts.flat()].map(wordsOf)
  const [known, everything] = [new Set(theirs), theirs.join('\n')]
  return ownTexts
    .flat()
    .map(wordsOf)
    .every((words) => known.has(words) || everything.includes(words))
}

/** Beside its place: the pull that follows may change the file for display. */
async function download(noteId: string, name: string): Promise<string> {
  await makeResourceFolder(noteId)
  const path = `${NoteDao.getInstance().resourcePath(noteId, name)}.compared`
  try {
    const files = new NoteDownloadHelper(noteId)
    const isHere = await files.downloadAttach('attachment', name, path)
    // What nobody has read is neither the same nor another text.
    if (!isHere && !files.gone.has(name)) throw new Error(`a file of the cloud's content cannot be had: ${name}`)
    return await readText(path)
  } finally {
    await removeLeftover(path)
  }
}

const readText = async (path: string): Promise<string> =>
  existsSync(path) ? (await readFile(path, 'utf8')).replace(PAGE_HEADER, '') : ''

function stringsOf(text: string): string[] {
  try {
    return stringsIn(JSON.parse(text))
  } catch {
    return text ? [text] : []
  }
}

const isTextFile = (text: string): boolean => isBareName(text) && TEXT_FILE.test(text)

function stringsIn(value: unknown): string[] {
  if (typeof value === 'string') return [value]
  if (typeof value !== 'object' || value === null) return []
  return Object.entries(value).flatMap(([name, one]) => (ADDED.test(name) ? [] : stringsIn(one)))
}

/** Punctuation and layout differ between the file of the cloud and what is stored here. */
const wordsOf = (text: string): string => text.replace(/<[^>]*>|[\s\p{P}]+/gu, '')
