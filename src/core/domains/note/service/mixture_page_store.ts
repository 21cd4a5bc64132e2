import { existsSync } from 'node:fs'
import { mkdir, readFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { v1 as timeUuid } from 'uuid'
import type { FilesByRole, MixtureNoteContent, MixturePage } from '../../../../base/model/mixture_note_model.ts'
import { withUniquePageIds } from '../../../../base/model/mixture_note_model.ts'
import type { ThumbInfo } from '../../../../base/model/note_model.ts'
import { isBareName } from '../../../../base/outside_names.ts'
import { LOG_ERR } from '../../../platform/logging/core_log.ts'
import { isPictureName } from '../shared/image_files.ts'
import { renumbered } from '../shared/mixture_pages.ts'
import { noteHooks } from '../shared/note_hooks.ts'
import { getRealId } from '../shared/note_id_map.ts'
import { inNoteQueue } from '../shared/note_queue.ts'
import { NoteService, type ReplaceFile, type StoredResource } from './note_service.ts'

/** Roles of files in a page and in the note. */
export const TEXT = 'page.bin'
export const CAPTURE = 'thumbnail.jpeg'
const TRANSCRIPT = 'audio.json'

type Changes = Partial<MixtureNoteContent> | undefined

/** How pages and their files are read, changed and stored; what the changes mean stands in `MixtureNoteService`. */
export class MixturePageStore extends NoteService {
  /** `names` are joined by ","; gives the last copy. */
  async copyMixtureNoteResource(
    noteId: string,
    names: string,
    type = 'attachment',
    prefix: string | number = '',
  ): Promise<StoredResource> {
    let result: StoredResource = { code: 1 }
    for (const name of names.split(',').filter(isBareName)) {
      if (!(await this.fetchResource(noteId, name, type))) break
      const source = this.pathOf(noteId, name)
      const copy = await this.addChangeCopy(noteId, `${prefix}_${name}`, source, type, prefix)
      if (copy.code !== 0) break
      result = copy
    }
    return result
  }

  /** Changes the content as it stands now; `edit` gives the fields that change, or nothing to leave the note alone. */
  protected editPages(
    noteId: string,
    edit: (content: MixtureNoteContent, replace: ReplaceFile) => Changes | Promise<Changes>,
    thumbInfo?: (content: MixtureNoteContent) => ThumbInfo | undefined,
    props?: { readonly summary: string },
    options?: { readonly isDrawn: boolean },
  ): Promise<number | undefined> {
    return this.saveFiles(
      noteId,
      async (stored, replace) => {
        const content = readContent(stored.content)
        const changed = await edit(content, replace)
        return changed && { ...stored, content: { ...content, ...changed } }
      },
      ({ content }) => {
        const shown = thumbInfo?.(content as MixtureNoteContent)
        return shown || props ? { ...props, ...(shown ? { thumbInfo: shown } : {}) } : undefined
      },
      options,
    )
  }

  /** What the list shows after pages have gone; nothing while its picture is still there. */
  protected thumbnailOf(noteId: string, content: MixtureNoteContent): ThumbInfo | undefined {
    const listed = this.notes.getNoteByNoteId(noteId)?.thumbInfo?.thumbnail
    if (!listed || content.pages.some((page) => page.src?.[CAPTURE] === listed)) return undefined
    const thumbnail = firstThumbnail(content)
    return thumbnail ? { thumbnail } : {}
  }

  /** Stores a new version of the file that holds transcript and minutes; gives its name. */
  protected async changeTranscript(
    noteId: string,
    edit: (transcript: object | undefined) => object | undefined,
  ): Promise<string | undefined> {
    const [missing] = await this.missingFiles(noteId, ({ audioSrc }) => [audioSrc?.[TRANSCRIPT]])
    if (missing) await this.fetchResource(noteId, missing)
    let name: string | undefined
    await this.editPages(noteId, async ({ audioSrc }, replace) => {
      const former = audioSrc?.[TRANSCRIPT]
      const text = former ? await readFile(this.pathOf(noteId, former), 'utf8') : ''
      const transcript = edit(former ? (JSON.parse(text || '{}') as object) : undefined)
      if (!transcript) return undefined
      const created = this.notes.getNoteByNoteId(noteId)?.createTime
      const file = await this.addChange(noteId, former || `${timeUuid()}.txt`, JSON.stringify(transcript), created)
      name = nameOf(file)
      replace(former, name)
      return { audioSrc: { ...audioSrc, [TRANSCRIPT]: name } }
    })
    return name
  }

  protected async copyFiles(noteId: string, files: FilesByRole = {}, now: number): Promise<FilesByRole> {
    const copies: FilesByRole = {}
    for (const [role, name] of Object.entries(files)) {
      // Recordings and pictures may also be addresses.
      const isFile = isBareName(name)
      if (isFile && role === CAPTURE && !existsSync(this.pathOf(noteId, name))) continue
      copies[role] = isFile ? nameOf(await this.copyMixtureNoteResource(noteId, name, folderOf(name), now)) : name
    }
    return copies
  }

  /** Which of these files are not here. They are fetched afterwards: other changes do not wait for the cloud. */
  protected missingFiles(noteId: string, namesIn: (content: MixtureNoteContent) => unknown[]): Promise<string[]> {
    return inNoteQueue(noteId, async () =>
      namesIn(await this.contentOf(noteId))
        .filter(isBareName)
        .filter((name) => !existsSync(this.pathOf(noteId, name))),
    )
  }

  /** Whether the file is among the note's resources, if need be after a download. */
  protected async fetchResource(noteId: string, name: string, type: string = folderOf(name)): Promise<boolean> {
    const path = this.pathOf(noteId, name)
    if (existsSync(path)) return true
    const folder = type === 'image' ? type : 'attachment'
    await mkdir(dirname(path), { recursive: true })
    return (await noteHooks.downloadAttach(getRealId(noteId), folder, name, path)) && existsSync(path)
  }

  protected async contentOf(noteId: string): Promise<MixtureNoteContent> {
    const note = await this.getNoteDetailById(noteId)
    if (!note?.content) throw new Error(`笔记内容不存在 ${noteId}`)
    return readContent(note.content)
  }

  protected async isDone(what: string, noteId: string, change: () => Promise<unknown>): Promise<boolean> {
    try {
      await change()
      return true
    } catch (error) {
      LOG_ERR(what, this.userId, noteId, error)
      return false
    }
  }

  protected pathOf(noteId: string, name: string): string {
    return this.noteDao.resourcePath(getRealId(noteId), name)
  }
}

/** Pages are shown by position and stored by `index`. Where the two differ, a text would replace its neighbour's. */
function readContent(stored: unknown): MixtureNoteContent {
  const content = stored as MixtureNoteContent
  return Array.isArray(content.pages) ? { ...content, pages: renumbered(withUniquePageIds(content.pages)) } : content
}

const folderOf = (name: string) => (isPictureName(name) ? 'image' : 'attachment')

export const pageAt = (pages: readonly MixturePage[], index: number): MixturePage | undefined =>
  pages.find((page) => page.index === index)

/** The pages with one of them changed. */
export const withPage = (
  pages: readonly MixturePage[],
  page: MixturePage,
  changes: Partial<MixturePage>,
): MixturePage[] => pages.map((one) => (one === page ? { ...page, ...changes } : one))

/** Fails for a file that was not stored. */
export function nameOf(file: StoredResource): string {
  if (file.code !== 0) throw new Error('the file could not be stored')
  return file.name
}

/** The stored name of the first page picture that there is. */
export function firstThumbnail(content: unknown): string | undefined {
  const { pages } = (content ?? {}) as { pages?: { src?: Record<string, string> }[] }
  return pages?.map((page) => page.src?.[CAPTURE]).find(Boolean)
}
