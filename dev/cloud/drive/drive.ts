/*
 * Keeps each user's files and folders as flat entries in one table and answers the client's calls
 * on them. A folder is itself an entry, of type `dir`, and the tree exists only through
 * `parentId`. New entries are made in `addFile`, which derives what the caller leaves out;
 * `addFolder` and the two upload calls end there. The calls that rename or move look entries up
 * through `find`, so an unknown id is refused before anything is written.
 */
import { Constants } from '../../../src/base/constants.ts'
import { filterYMDTime } from '../../../src/base/utils/time_utils.ts'
import { newId } from '../notes/notes.ts'
import { type Call, number, numberField, recordField, Refusal, type Routes, text, textField } from '../server/call.ts'
import type { Store, Table } from '../server/store.ts'

/** A file or folder; `parentId` is empty at the top. */
export interface DriveEntry {
  readonly fileId: string
  readonly fileName: string
  readonly fileType: string
  readonly docType: string
  readonly fileExt: string
  readonly fileSize: number
  readonly updateTime: number
  readonly parentId: string
  readonly url: string
  readonly thumbnail: string
}

/**
 * Three fields must be given. Any other entry field may be, and then replaces the value that
 * `addFile` would derive.
 */
type NewFile = Pick<DriveEntry, 'fileName' | 'fileSize' | 'url'> & Partial<DriveEntry>

/**
 * The keys are the first three letters of an extension, so `doc` and `docx` share one.
 */
const OFFICE_TYPES: Readonly<Record<string, string>> = { doc: 'word', xls: 'excel', ppt: 'ppt' }

/** The cloud drive: documents, books and pictures in folders. Their bytes lie in the object store. */
export class Drive {
  private readonly store: Store
  private readonly entries: Table<DriveEntry>

  constructor(store: Store) {
    this.store = store
    this.entries = store.table('drive')
  }

  /**
   * `fileExt` is given as empty because `addFile` would read one out of a folder name such as
   * "v1.2". `more` comes last, so a caller can set the parent or the time.
   */
  addFolder(userId: string, fileName: string, more: Partial<DriveEntry> = {}): DriveEntry {
    return this.addFile(userId, {
      fileName,
      fileSize: 0,
      url: '',
      fileType: 'dir',
      docType: 'dir',
      fileExt: '',
      ...more,
    })
  }

  addFile(userId: string, file: NewFile): DriveEntry {
    // A name without a dot counts as a whole as its extension. The stored extension keeps its
    // case, while the types are judged in lower case.
    const fileExt = file.fileName.split('.').at(-1) ?? ''
    const kind = fileExt.toLowerCase()
    const isOf = (kinds: readonly string[]) => kinds.includes(kind)
    // Pictures are tested first, and whatever neither list knows becomes an `ebook`.
    const fileType = isOf(Constants.imgReg) ? 'image' : isOf(Constants.officeReg) ? 'office' : 'ebook'
    // "Plan.DOCX" gives `docx`, cut to `doc`, hence `word`. An extension outside the table, such
    // as `epub`, stands for itself.
    const docType = OFFICE_TYPES[kind.slice(0, 3)] ?? kind
    const defaults = {
      fileId: newId(),
      fileExt,
      fileType,
      docType,
      parentId: '',
      thumbnail: '',
      updateTime: this.store.stamp(),
    }
    // What the caller gave wins over the defaults, `fileId` and `updateTime` included.
    const entry = { ...defaults, ...file }
    return this.entries.set(userId, entry.fileId, entry)
  }

  routes(): Routes {
    // An entry goes when its own id or that of its folder is listed, so the files directly in a
    // deleted folder need not be named by the client.
    const remove = (call: Call, ...fields: string[]) => {
      const ids = new Set(fields.flatMap((field) => idsOf(call, field)))
      for (const { fileId, parentId } of this.entries.all(call.userId))
        if (ids.has(fileId) || ids.has(parentId)) this.entries.delete(call.userId, fileId)
    }
    return {
      '/tavik-api/note/doc/getCloudFileList': (call) => this.list(call),
      '/tavik-api/note/doc/addDoc': (call) => this.add(call, 'doc', 'docName', 'docSize'),
      '/tavik-api/note/pic/addPic': (call) => this.add(call, 'pic', 'picName', 'size'),
      '/tavik-api/note/doc/updateDirFile': (call) => {
        // The name is checked only for a folder whose name really changes, since an unchanged one
        // would collide with itself. `updateTime` stays, so a rename does not move the entry in a
        // list sorted by time.
        const entry = this.find(call, textField(call, 'fileId'))
        const fileName = textField(call, 'fileName')
        if (entry.fileType === 'dir' && fileName !== entry.fileName) this.refuseSameFolder(call, fileName)
        this.entries.set(call.userId, entry.fileId, { ...entry, fileName })
      },
      '/tavik-api/note/doc/deleteDirFile': (call) => remove(call, 'dirList', 'docList', 'ebookList', 'picList'),
      '/tavik-api/note/pic/delPic': (call) => remove(call, 'ids'),
      '/tavik-api/note/dir/getDocDirList': (call) =>
        this.ofType(call, 'dir').map(({ fileId, fileName, parentId }) => ({
          dirId: fileId,
          dirName: fileName,
          parentId: parentId || '0',
        })),
      '/tavik-api/note/dir/saveDocDir': (call) => {
        const dirName = textField(call, 'dirName')
        this.refuseSameFolder(call, dirName)
        return { dirId: this.addFolder(call.userId, dirName, { parentId: this.folderOf(call) }).fileId }
      },
      '/tavik-api/note/dir/moveDocDir': (call) => {
        // An id of '0' or an empty one moves the entries to the top.
        const parentId = this.folderOf(call)
        // `map` finds every entry before the loop writes the first, so one unknown id refuses the
        // whole move with nothing changed.
        for (const entry of idsOf(call, 'fileIds').map((id) => this.find(call, id)))
          this.entries.set(call.userId, entry.fileId, { ...entry, parentId })
      },
      '/tavik-api/note/pic/getPicList': (call) => ({
        list: pageOf(
          call,
          this.ofType(call, 'image').toSorted((a, b) => b.updateTime - a.updateTime),
        ).map(({ fileId, fileName, url, thumbnail, fileSize }) => ({
          id: fileId,
          picName: fileName,
          url,
          thumbnail,
          size: fileSize,
        })),
      }),
    }
  }

  /** Folders come first. The list of pictures has none, and holds the pictures of all of them. */
  private list(call: Call) {
    const [type, dirId, name] = [
      textField(call, 'type'),
      textField(call, 'dirId'),
      textField(call, 'name').toLowerCase(),
    ]
    // Any other sort field means the time, and any other direction means descending.
    const field = textField(call, 'sortField') === 'fileSize' ? 'fileSize' : 'updateTime'
    const direction = textField(call, 'sortType') === 'ascending' ? 1 : -1
    // Folders pass every other type filter, so that a user can still walk into them; an empty type
    // shows all that lies in the folder.
    const isInView = ({ fileType, parentId }: DriveEntry) =>
      type === 'image' ? fileType === type : parentId === dirId && (!type || fileType === type || fileType === 'dir')
    // The folder test gives 0 for two entries of the same sort, and only then does the chosen
    // field decide. Descending by size, 10 against 30 gives -1 * (10 - 30) = 20, so the larger
    // comes first.
    const found = this.entries
      .all(call.userId)
      .filter((entry) => isInView(entry) && entry.fileName.toLowerCase().includes(name))
      .toSorted(
        (a, b) => Number(b.fileType === 'dir') - Number(a.fileType === 'dir') || direction * (a[field] - b[field]),
      )
    // `parentId` is replaced by the folder's id and name. A folder reports itself there, a file
    // the folder it lies in, and both are empty if no such folder is found.
    const list = pageOf(call, found).map(({ parentId, ...entry }) => {
      const folder = entry.fileType === 'dir' ? entry : this.entries.get(call.userId, parentId)
      return {
        ...entry,
        updateDate: filterYMDTime(entry.updateTime),
        dirId: folder?.fileId ?? '',
        dirName: folder?.fileName ?? '',
      }
    })
    // The total counts all matches, not just those on this page.
    return { list, total: found.length }
  }

  /**
   * Documents and pictures arrive in the same shape under different field names, which the routes
   * pass in.
   */
  private add(call: Call, field: string, nameField: string, sizeField: string): void {
    const sent = recordField(call, field)
    const file = { parentId: this.folderOf(call), url: text(sent, 'url'), thumbnail: text(sent, 'thumbnail') }
    // The same file is one with the same `url` in the same folder; its name does not count. It is
    // skipped silently if the client asked for the check, and otherwise gets a second entry.
    const isThere = this.entries
      .all(call.userId)
      .some(({ url, parentId }) => url === file.url && parentId === file.parentId)
    if (isThere && textField(call, 'checkFileExist') === 'true') return
    this.addFile(call.userId, { ...file, fileName: text(sent, nameField), fileSize: number(sent, sizeField) })
  }

  private ofType({ userId }: Call, type: string): DriveEntry[] {
    return this.entries.all(userId).filter(({ fileType }) => fileType === type)
  }

  private find({ userId }: Call, id: string): DriveEntry {
    const entry = this.entries.get(userId, id)
    if (!entry) throw new Refusal(500, '文件不存在')
    return entry
  }

  /**
   * Both '' and '0' mean the top, as `getDocDirList` reports '0' for the parent of a top folder.
   * Any other id must exist.
   */
  private folderOf(call: Call): string {
    const dirId = textField(call, 'dirId')
    return dirId === '' || dirId === '0' ? '' : this.find(call, dirId).fileId
  }

  /**
   * Folder names are unique in the whole drive of a user, not just within one parent.
   */
  private refuseSameFolder(call: Call, name: string): void {
    if (this.ofType(call, 'dir').some(({ fileName }) => fileName === name)) throw new Refusal(500, '同名文件夹已存在')
  }
}

/**
 * The field holds a JSON array as text. Its members become strings because entry ids are compared
 * as strings: `[7,"8"]` gives "7" and "8".
 */
const idsOf = (call: Call, field: string): string[] =>
  (JSON.parse(textField(call, field) || '[]') as unknown[]).map(String)

/**
 * Pages count from 0 here: page 2 with a limit of 10 takes the entries 20 to 29. A page past the
 * end is empty.
 */
function pageOf<T>(call: Call, all: readonly T[]): T[] {
  const limit = Math.min(numberField(call, 'limit', 10), 10_000)
  const first = numberField(call, 'page') * limit
  return all.slice(first, first + limit)
}
