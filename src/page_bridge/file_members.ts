import type { ClipboardMembers, DialogMembers, FileMembers } from '../base/bridge_types.ts'
import { md5Encrypt } from '../base/utils/digest.ts'
import { replaceImg } from '../base/utils/img_uitls.ts'
import { pathRules } from '../base/utils/path_text.ts'
import type { MainProcess } from './main_process.ts'

const CHUNK_BYTES = 1_048_576

export function fileMembers(main: MainProcess): FileMembers {
  const { constants, host } = main
  const paths = pathRules(constants.flags.isWin && !constants.flags.isLinux)
  const { statSync } = main.direct('statSync')
  const { deleteFile, downloadFile, fileStatuses, getMatchingFiles, readChunk } = main.deferred(
    'deleteFile',
    'downloadFile',
    'fileStatuses',
    'getMatchingFiles',
    'readChunk',
  )
  return {
    getPathForFile: (file) => host.pathForFile(file),
    cacheJoin: (parts) => paths.join(parts),
    basename: (path, suffix) => paths.basename(path, suffix),
    dirname: (path) => paths.dirname(path),
    extname: (path) => paths.extname(path),
    parse: (path) => paths.parse(path),
    getCachePath: () => constants.cacheDir,
    getDirname: () => constants.dirname,
    bookPath: () => constants.bookPath,
    md5Encrypt,
    replaceImg: (html, folder, stamp) => replaceImg(html, folder, stamp, paths),

    ...main.direct(
      'existsSync',
      'existsFolderSync',
      'readFileSync',
      'writeFileSync',
      'mkdirs',
      'renameSync',
      'copyFileSync',
      'unlinkSync',
      'readonlySync',
      'getImageSize',
      'createBufferFromPath',
    ),
    ...main.deferred(
      'readFile',
      'readTextFile',
      'saveTextFile',
      'readFileMd5',
      'copyFile',
      'fileToBase64',
      'writeThumbnail',
      'writeImgSync',
      'writeImgBufferSync',
      'yazlzip',
    ),

    fileStatuses,
    fileTimes: async (paths) => (await fileStatuses(paths)).map(({ mtimeMs }) => Math.trunc(mtimeMs)),
    statSync(path) {
      const status = statSync(path)
      return { ...status, isFile: () => status.kind === 'file', isDirectory: () => status.kind === 'folder' }
    },
    createReadStream(path) {
      const { size } = statSync(path)
      let offset = 0
      return new ReadableStream<Uint8Array>({
        async pull(stream) {
          if (offset < size) {
            const chunk = await readChunk(path, offset, CHUNK_BYTES)
            offset = chunk.length ? offset + chunk.length : size
            if (chunk.length) stream.enqueue(chunk)
          }
          if (offset >= size) stream.close()
        },
      })
    },
    deleteFile: (path, onDeleted, onFailed) => void deleteFile(path).then(onDeleted, onFailed),
    getMatchingFiles: (folder, { source, flags }) => getMatchingFiles(folder, { source, flags }),
    async downloadFile(task) {
      await downloadFile({ download_url: task.download_url, filepath: task.filepath })
      return task
    },
    async getZipCache(path) {
      try {
        return await main.ask('get-zip-file', path)
      } catch (error) {
        console.error('getZipCache', error)
        return ''
      }
    },
  }
}

export function dialogMembers(main: MainProcess): DialogMembers {
  const ask = main.deferred('showOpenDialog', 'showSaveDialog', 'showMessageBox')
  return {
    commonUploadFun: (extensions, single = false) =>
      ask.showOpenDialog({
        properties: single ? ['openFile'] : ['openFile', 'multiSelections'],
        filters: [{ name: 'Files', extensions: [...extensions] }],
      }),
    commonDownLoadFun: (title) =>
      ask.showOpenDialog({ title: title || '选择下载目录', properties: ['openDirectory', 'createDirectory'] }),
    saveDialogSync: (options = { title: '保存文件' }) => ask.showSaveDialog(options),
    showOpenDialog: (options = { properties: ['openFile', 'multiSelections'] }) => ask.showOpenDialog(options),
    showMessageBox: (options) => ask.showMessageBox(options),
  }
}

export function clipboardMembers(main: MainProcess): ClipboardMembers {
  return {
    clipboard: Object.freeze({ writeText: (text: string) => main.send('bridge:write-clipboard-text', text) }),
    readImageFromBase64: (text) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0)),
    ...main.direct('readImageToPNG', 'readImageToPNGPath', 'getClipboardFile'),
  }
}
