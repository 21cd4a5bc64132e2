import type {
  DocuTransfer,
  ExportBridge,
  FeatureSwitchMembers,
  LoginBridge,
  MainBridge,
  PersonalBridge,
  Shell,
} from '../base/bridge_types.ts'
import type { MentraVidiFeatureConfig } from '../base/page_records.ts'
import { readInstalledVersion } from '../base/utils/installed_version.ts'
import { fileTitle, freeName, proposedName } from '../base/utils/free_name.ts'
import storag from '../base/utils/storage_utils.ts'
import { contextMenuMember } from './context_menu.ts'
import { dialogMembers } from './file_members.ts'
import type { MainProcess } from './main_process.ts'
import { storeUser } from './stored_user.ts'

function featureSwitchMembers(main: MainProcess): FeatureSwitchMembers {
  let current: MentraVidiFeatureConfig | undefined
  main.on('mentra-vidi-feature-config-changed', (config) => (current = config))
  // most pages want it while they are drawn, and would stand still for the answer
  void main.ask('mentra-vidi-feature-config-get').then((config) => (current ??= config))
  return {
    getMentraVidiFeatureConfigSync: () => (current ??= main.askNow('mentra-vidi-feature-config-get-sync')),
    getMentraVidiFeatureConfig: () => main.ask('mentra-vidi-feature-config-get'),
    saveMentraVidiFeatureConfig: (patch) => main.ask('mentra-vidi-feature-config-save', patch),
  }
}

/** How the components of one main-window page talk to each other, and what only that window needs. */
export function mainBridge(main: MainProcess, shell: Shell): MainBridge {
  const listeners = new Map<string, readonly ((payload: never) => void)[]>()
  const preview = (fields: Record<string, unknown>) => main.send('new_window', { name: 'customPrev', ...fields })
  return {
    /** In the order of registration; one that throws ends this emission, and the caller never notices. */
    emitEvent(name, ...[payload]) {
      try {
        for (const listener of listeners.get(name) ?? []) listener(payload as never)
      } catch (error) {
        console.error(error)
      }
    },
    onEvent(name, listener) {
      const call = (payload: never) => listener(payload)
      listeners.set(name, [...(listeners.get(name) ?? []), call])
      return () => {
        const others = (listeners.get(name) ?? []).filter((one) => one !== call)
        listeners.set(name, others)
      }
    },
    offAllEvent(name) {
      listeners.delete(name)
    },
    getVersion: async () => readInstalledVersion(shell),
    previewImageRich: (noteId, id) => preview({ id, noteId, type: '10' }),
    previewImageMixture: (noteId, id, pageIndex) => preview({ id, noteId, type: '20', pageIndex }),
    previewImageComplex: (noteId, id) => preview({ id, noteId, type: '1' }),
    ...main.direct('chooseSaveFolder'),
    ...contextMenuMember(main),
    ...featureSwitchMembers(main),
  }
}

export function docuTransfer(main: MainProcess): DocuTransfer {
  return { docuPath: () => main.constants.docuPath, ...contextMenuMember(main), ...main.deferred('decryption') }
}

export function loginBridge(main: MainProcess): LoginBridge {
  const { keepUserPhoto } = main.deferred('keepUserPhoto')
  return {
    saveUserInfo(record) {
      const previous = storag.getUserInfo()?.detail
      storeUser(record)
      const { userId, loginMobile, userPhoto } = record.detail
      if (!loginMobile) return
      const isNew = !previous || (previous.userId === userId && previous.userPhoto !== userPhoto)
      keepUserPhoto({ loginMobile, isNew, ...(userPhoto && { userPhoto }) }).catch((error: unknown) => {
        console.error('[login] the photo is fetched at the next login', error)
      })
    },
  }
}

declare function queryLocalFonts(): Promise<{ readonly family: string }[]>

/** The names of the installed font families. */
export const fontMember: Pick<PersonalBridge, 'getFonts'> = {
  async getFonts() {
    const fonts = await queryLocalFonts()
    return [...new Set(fonts.map((font) => font.family))]
  },
}

export function personalBridge(main: MainProcess): PersonalBridge {
  return {
    autorun: (action) => main.ask('autorun', action),
    ...featureSwitchMembers(main),
    ...fontMember,
    ...main.deferred('cleanCacheDocument'),
  }
}

/** Exports run in the core; a target that is a folder gets a file named after the note. */
export function exportBridge(main: MainProcess, shell: Shell): ExportBridge {
  const tellCore = (event: string, data?: unknown) => main.send('CENTRE_MSG_REQUEST_CLIENT', { event, data })
  /** How many files each title has had here: asking for all of them again would hold up a folder with many. */
  const given = new Map<string, number>()
  const freePath = (folder: string, title: string, ending: string) => {
    const pathOf = (name: string) => shell.cacheJoin([folder, name])
    const tried = given.get(pathOf(title)) ?? 0
    given.set(pathOf(title), tried + 1)
    return pathOf(freeName(title, ending, (name) => shell.existsSync(pathOf(name)), tried))
  }
  return {
    export(format, noteId, noteName, isAigc, modules, _flag, filepath, reportDate, params) {
      if (!filepath) return -1
      const isFolder = shell.existsFolderSync(filepath)
      const target = isFolder ? freePath(filepath, fileTitle(noteName), `.${format}`) : filepath
      tellCore(`export_${format}`, { noteId, noteName, isAigc, modules, filepath: target, reportDate, params })
      return undefined
    },
    async exportCopy(type, noteName, source) {
      const { canceled, filePath } = await dialogMembers(main).saveDialogSync({
        title: noteName,
        defaultPath: proposedName(noteName, type),
        filters: [{ name: type, extensions: [type] }],
      })
      if (canceled || !filePath) return -1
      tellCore('export_copy', { filepath: source, savepath: filePath })
      return filePath
    },
    cancel: () => tellCore('export_cancel'),
  }
}
