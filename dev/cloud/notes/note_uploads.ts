/*
 * Takes uploaded note files and stores each as a content with its list entry. Each route fixes the
 * note type and passes the call to `store`, which checks the file, settles the note's id and hands
 * everything to `notes.save`. The small-note route first compares content times, and turns an
 * outdated upload into a separate copy instead of overwriting.
 */
import { NOTE_TYPE } from '../../../src/base/constants.ts'
import { numberField, Refusal, textField, type Call, type Routes } from '../server/call.ts'
import { newId, type CloudNote, type Notes } from './notes.ts'

const TOO_LARGE = 610102
const LARGEST_FILE = 20 * 1024 * 1024

/** Note contents come in as files, each kind at an address of its own. */
export function noteUploadRoutes(notes: Notes): Routes {
  const upload = (type: string) => (call: Call) => answer(store(notes, call, type))
  return {
    '/tavik-webserver/small/parseNoteFileToJmqNoteJson': (call) => {
      const before = notes.list.get(call.userId, textField(call, 'noteSN'))
      // The device sends the content time it last saw: 100 sent against 250 stored is a conflict,
      // equal times are not. A note without a list entry cannot conflict.
      const isOutdated = textField(call, 'isNew') === '1' && before && numberField(call, 'syntime') < before.syntime
      if (!isOutdated) return answer(store(notes, call, NOTE_TYPE.RICH))
      // Somebody else changed the note meanwhile: both texts stay, the upload as a note of its own.
      const copy = store(notes, call, NOTE_TYPE.RICH, { noteId: newId(), oldNoteId: before.noteId })
      return { ...answer(copy), oldNoteSN: before.noteId }
    },
    '/tavik-webserver/note/saveMindNote': upload(NOTE_TYPE.MIND),
    '/tavik-webserver/mix/uploadMixNote': upload(NOTE_TYPE.MIXTURE),
    '/tavik-webserver/write/parseNoteFileToJmqNoteJson': upload(NOTE_TYPE.COMPLEX),
    '/tavik-webserver/record/uploadJmqRecordFile': upload(NOTE_TYPE.RECORD),
  }
}

const answer = (note: CloudNote) => ({ ...note, noteSN: note.noteId })

function store(notes: Notes, call: Call, type: string, copy?: Pick<CloudNote, 'noteId' | 'oldNoteId'>): CloudNote {
  const { userId, file } = call
  if (!file) throw new Refusal(500, '缺少笔记文件')
  // Counts UTF-8 bytes, not characters; a file of exactly the limit still passes.
  if (Buffer.byteLength(file) > LARGEST_FILE) throw new Refusal(TOO_LARGE, '笔记大小超出限制')
  const sentId = textField(call, 'noteSN')
  // A copy brings its own id. Otherwise an id containing "local" is exchanged for its lasting
  // cloud id, and any other id is used as sent.
  const noteId = copy?.noteId ?? (/local/i.test(sentId) ? notes.giveCloudId(userId, sentId) : sentId)
  const before = notes.list.get(userId, noteId)
  // An exchanged id without an entry is a first upload, and a copy's id is new as well. An id used
  // as sent must already exist.
  if (!before && noteId === sentId) throw new Refusal(500, '笔记不存在')
  // Fields other than `content` survive a new upload; a copy inherits them from the note it split
  // off from.
  const kept = notes.contents.get(userId, copy?.oldNoteId ?? noteId)
  return notes.save(
    userId,
    {
      noteId,
      type,
      noteName: decoded(call, 'noteName'),
      summary: decoded(call, 'summary'),
      tagIds: textField(call, 'tag'),
      dir: textField(call, 'dir', '0'),
      dirName: textField(call, 'dirName'),
      isTop: numberField(call, 'isTop'),
      topTime: numberField(call, 'topTime'),
      isDel: 0,
      appDel: numberField(call, 'appDel'),
      isEncrypt: numberField(call, 'isEncrypt'),
      createTime: numberField(call, 'createTime'),
      updateTime: numberField(call, 'updateTime'),
      version: textField(call, 'version'),
      wavTime: numberField(call, 'wavTime'),
      oldNoteId: copy?.oldNoteId ?? (textField(call, 'oldNoteId') || (before?.oldNoteId ?? '')),
    },
    { ...kept, content: file },
    call.login?.sn,
  )
}

/** Names travel percent-encoded inside the form. */
function decoded(call: Call, name: string): string {
  const value = textField(call, name)
  try {
    return decodeURIComponent(value)
  } catch {
    // A stray percent sign, as in "100%", makes decoding throw, so such a name is kept as it came.
    return value
  }
}
