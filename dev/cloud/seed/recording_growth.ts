/*
 * Appends one more piece of sound and its transcript to a recording that is already stored. Two
 * layouts are handled, record notes and the rest, which keep their file names under different keys
 * of the content. `member` hands out parts of the parsed content, `growRecording` changes them in
 * place, and the content is serialised only in the final save.
 */
import { NOTE_TYPE } from '../../../src/base/constants.ts'
import { isRecord } from '../../../src/base/is_record.ts'
import { Refusal, text, type Json } from '../server/call.ts'
import type { CloudParts } from '../cloud.ts'
import type { CloudNote } from '../notes/notes.ts'
import { asset, transcripts } from './assets.ts'
import { oggContinuation } from './ogg.ts'
import { MIXTURE_TIMES, RECORD_TIMES, transcriptItems } from './note_contents.ts'

/** The notebook records on: one more piece of sound, and the transcript grown by what was said in it. */
export async function growRecording(parts: CloudParts, userId: string, noteId: string, sn: string): Promise<CloudNote> {
  const { notes, objects } = parts
  const [note, stored] = [notes.get(userId, noteId), notes.contents.get(userId, noteId)]
  // Missing content becomes null here, which fails `isRecord` and ends in the refusal below.
  const content: unknown = JSON.parse(stored?.content ?? 'null')
  const sound = transcripts().paper
  if (!isRecord(content) || !stored || !sound) throw new Refusal(500, '不是录音笔记')

  const isRecording = note.type === NOTE_TYPE.RECORD
  const audio = member(content, isRecording ? 'audio' : 'audioSrc')
  const audioName = text(audio, isRecording ? 'audioPath' : 'audio.opus')
  // The sound so far is read because the new pages must go on from its last page number and
  // position.
  const before = await objects.read(userId, 'shorthand', audioName)
  await objects.put(userId, 'shorthand', audioName, oggContinuation(before, asset('paper.opus')), true)

  // Takes the length before the growth, which is where the new speech begins; the next line adds
  // the new sound.
  const said = transcriptItems(sound, isRecording ? RECORD_TIMES : MIXTURE_TIMES, note.wavTime)
  const wavTime = note.wavTime + sound.duration
  const textPlace = isRecording ? member(content, 'text') : audio
  const textKey = isRecording ? 'onlineTransferTextPath' : 'audio.json'
  const textName = text(textPlace, textKey)
  const transcript: unknown = JSON.parse((await objects.read(userId, 'attachment', textName)).toString('utf8'))
  const grown = Array.isArray(transcript)
    ? [...(transcript as unknown[]), ...said]
    : { ...(transcript as Json), duration: wavTime, recordFragmentList: [...recordList(transcript), ...said] }
  // Files of a note are never rewritten: a changed one has a new name.
  textPlace[textKey] = textName.replace(/(\d+_)?([^_]+)$/, `${wavTime}_$2`)
  // With a `wavTime` of 90000, `a_text.json` becomes `a_90000_text.json`, and with 120000 later
  // `a_120000_text.json`, so prefixes don't pile up. The file is stored before the note is saved
  // that names it.
  await objects.put(userId, 'attachment', text(textPlace, textKey), JSON.stringify(grown))
  if (isRecording) audio.audioDuration = wavTime
  return notes.save(
    userId,
    { ...note, wavTime, updateTime: Date.now() },
    { ...stored, content: JSON.stringify(content) },
    sn,
  )
}

/**
 * Returns the object inside `content` itself and not a copy; the assignments in `growRecording`
 * rely on that.
 */
function member(content: Json, name: string): Json {
  const value = content[name]
  if (!isRecord(value)) throw new Refusal(500, '不是录音笔记')
  return value
}

const recordList = (transcript: unknown): unknown[] =>
  isRecord(transcript) && Array.isArray(transcript.recordFragmentList)
    ? (transcript.recordFragmentList as unknown[])
    : []
