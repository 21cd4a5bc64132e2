import { appEvent } from '../../../base/event/app_event.ts'
import type { RichHostApi, ThingRecord } from '../../editor/types.ts'
import { coreApi } from '../../shared/clients/core_api.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { isOwnPicture } from '../note_resources.ts'
import { getImagePath } from './missing_pictures.ts'
import { storeNewThing } from './new_things.ts'
import {
  addImageFromFile,
  addImageFromPaste,
  addImgFile,
  copyPictureFile,
  cropImage,
  fetchPicture,
  getResPath,
  pickImage,
  rorateImage,
  writeImgSync,
} from './picture_files.ts'

/** What the editor asks of the page around it. */
export function installRichEditorHostApi(): void {
  const api: RichHostApi = {
    previewImage: (src) => main.previewImageRich(window.JSHook?.getNoteId?.() ?? '', src),
    errorMsg: (text) => DoneMessage.error(text),
    rorateImage,
    cropImage,
    fetchPicture,
    getImagePath,
    pickImage: () => void pickImage(),
    pickImageFromCloud: () => shell.send('new_window', { name: 'cloudeImageEditorDialog' }),
    addImageFromPaste,
    addImageFromFile,
    addImgFile,
    buryingPoint: (event, fields, module) => globalThis.VexoCollector?.onEvent(event, fields, module),
    writeImgSync,
    getResPath,
    isOwnPicture,
    getNoteName: () => window.JSHook?.getMceTitle?.() ?? '',
    showEditThingExpireTime: (thing) => void appEvent.emit('layer-time', thing),
    showEditThingDir: (thing) => void appEvent.emit('layer-folder', thing),
    showDelThing(json) {
      readJson(json)
      appEvent.emit('layer-dialog-cancel', json)
    },
    showToast: (text) => DoneMessage.info(text),
    batchUpdateThing: (json) => void keepThing(readJson(json)),
    aiModuleGenerateCallback(result) {
      const { type } = result
      if (type) appEvent.emit(type === 'meetingsummary' ? 'meeting-generate-result' : type, result)
    },
    weeklyreportGenerateCallback: (result) => void appEvent.emit('weekly-report-generate-result', result),
    loggerInfo: (value) => shell.logger.info('---mceditor---', value),
    loggerError: (value) => shell.logger.error('---mceditor---', value),
    toggleMceStyle: (value) => void appEvent.emit('layer-toggle-mceStyle', value),
    changeMceStyleTab: (value) => void appEvent.emit('layer-change-mceStyleTab', value),
    weeklyReportNotifyIds: (ids) => void appEvent.emit('weekly-report-notify-ids', ids),
    writeClipboardImage: copyPictureFile,
  }
  window.MCEAPI = api
}

declare module '../../../base/event/app_event.ts' {
  interface AppEvents {
    'layer-things-update': [thing: ThingRecord]
  }
}

interface EditedThing {
  id: string
  type?: string
  title?: string
  expireTime?: number
  doneFlag?: number
  delFlag?: number
}

/** A task item of the text is a to-do too. */
async function keepThing(thing: EditedThing | undefined): Promise<void> {
  if (!thing) return
  const { id, type, title = '', expireTime = 0, doneFlag, delFlag } = thing
  if (type === 'add') {
    appEvent.emit('layer-things-update', { id, title, expireTime: 0 })
    return storeNewThing(id, title)
  }
  const record = { id, title, expireTime, doneFlag, delFlag }
  appEvent.emit('layer-things-update', record)
  const { code, msg } = await coreApi.batchUpdateThings([record])
  if (code !== 200) shell.logger.error('[rich_note] a to-do of the note was not stored', id, msg)
}

function readJson(text: string): EditedThing | undefined {
  for (const json of [text, decode(text)]) {
    try {
      return JSON.parse(json) as EditedThing
    } catch {
      // the editor sends some of its texts encoded
    }
  }
  shell.logger.error('mce_api parse json failed')
  return undefined
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
