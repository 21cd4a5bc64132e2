import { randomUUID } from 'node:crypto'
import { mkdir, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { RichNoteHistoryPayload } from '../../../../base/model/note_history_model.ts'
import type { RichAttachment } from '../../../../base/model/note_model.ts'
import { NoteHistoryError } from '../../../../base/node/note_history/error.ts'
import { readWholeFile, stageWholeFile } from '../../../../base/node/whole_file.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { fileAddress } from '../../../../base/utils/path_text.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { noteResource } from '../shared/note_paths.ts'
import type { NoteHistoryRestoreResource } from './adapter.ts'
import { hashHistoryBytes, rewriteRichNotePreviewResources } from './rich_note_adapter.ts'

/** Points the pictures of a version at the files of the note that takes it over. */
export function withNotePictures(
  payload: RichNoteHistoryPayload,
  noteId: string,
  resources: readonly NoteHistoryRestoreResource[],
): RichNoteHistoryPayload {
  const references = resources.map((resource) => resource.reference)
  return rewriteRichNotePreviewResources(payload, references, ({ objectName }) =>
    localAddress(noteId, objectName ?? ''),
  )
}

/**
 * Puts the pictures of a version among the note's own files and gives the paths that are new. A file that is there
 * already stays; one that holds another picture is never overwritten.
 */
export async function writePictures(
  noteId: string,
  resources: readonly NoteHistoryRestoreResource[],
  written: string[],
): Promise<void> {
  for (const { reference, bytes } of resources) {
    const { kind, objectName, contentHash } = reference
    if (kind !== 'local-image') continue
    if (!isBareName(objectName) || !bytes) throw new NoteHistoryError('RESOURCE_MISSING', '历史图片引用无效')
    const path = noteResource(UserContext.getInstance().cachePath, noteId, objectName)
    await mkdir(dirname(path), { recursive: true })
    const present = await readWholeFile(path)
    if (!present) {
      const beside = join(dirname(path), `.${objectName}.${randomUUID()}.history-restore.tmp`)
      written.push(path)
      await (await stageWholeFile(path, bytes, { beside, mode: 0o600 })).commit()
    } else if (hashHistoryBytes(present) !== contentHash)
      throw new NoteHistoryError('RESOURCE_MISSING', '历史图片与当前同名资源冲突')
  }
}

/** Takes back what `writePictures` has written. */
export async function removePictures(paths: readonly string[]): Promise<void> {
  await Promise.all(paths.map((path) => rm(path, { force: true }).catch(() => undefined)))
}

/** The note's attachments once it shows the version. What the note knows of a picture stays known. */
export function attachmentsOf(
  resources: readonly NoteHistoryRestoreResource[],
  present: readonly RichAttachment[] = [],
): RichAttachment[] {
  const attachments = new Map<string, RichAttachment>()
  for (const { reference, bytes } of resources) {
    const { kind, objectName = '', byteSize } = reference
    const known = present.find((one) => one.objectName === objectName)
    if (known) attachments.set(objectName, known)
    else if (kind === 'local-image')
      attachments.set(objectName, newAttachment(objectName, byteSize ?? bytes?.length ?? 0))
  }
  return [...attachments.values()]
}

const newAttachment = (objectName: string, fileSize: number): RichAttachment => ({
  id: objectName,
  type: 'image',
  objectName,
  objectNameThumbnail: '',
  fileSize,
  fileSizeThumbnail: 0,
  uploaded: false,
})

const localAddress = (noteId: string, objectName: string): string =>
  fileAddress(noteResource(UserContext.getInstance().cachePath, noteId, objectName))
