import type {
  EnvironmentMembers,
  LanguageMembers,
  OpeningMembers,
  TextMembers,
  WindowMembers,
} from '../base/bridge_types.ts'
import { storedSecrets } from '../base/page_storage.ts'
import { parseQuery, stringifyQuery } from '../base/utils/query_text.ts'
import type { MainProcess } from './main_process.ts'

const KEPT_SECRETS = 50

export function textMembers(main: MainProcess): TextMembers {
  const write =
    (level: 'info' | 'warn' | 'error') =>
    (...values: unknown[]): void =>
      main.send('bridge:log', level, values.map(readable))
  return {
    logger: Object.freeze({
      log: write('info'),
      info: write('info'),
      warn: write('warn'),
      error: write('error'),
      system: () => main.send('bridge:log', 'system', []),
    }),
    qs: Object.freeze({ stringify: stringifyQuery, parse: parseQuery }),
    getDeviceName: () => main.constants.deviceName,
    ...secretMembers(main),
    ...main.direct('encrypt', 'networkInterfaces'),
  }
}

/** Each question holds the page, so what was restored or protected once is kept. */
function secretMembers(main: MainProcess): Pick<TextMembers, 'protect' | 'restore'> {
  const { protect, restore } = main.direct('protect', 'restore')
  const texts = new Map<string, string>()
  const stored = new Map<string, string>()
  const keep = (secret: string, text: string) => {
    if (texts.size > KEPT_SECRETS) for (const map of [texts, stored]) map.clear()
    texts.set(secret, text)
    // an earlier version stored secrets in clear, and they are not to stay so
    if (text && text !== secret) stored.set(text, secret)
  }
  return {
    protect(text) {
      if (!stored.has(text)) keep(protect(text), text)
      return stored.get(text) ?? ''
    },
    restore(secret) {
      if (!texts.has(secret)) {
        // a page that reads one soon reads the others
        const wanted = [...new Set([...storedSecrets(localStorage), secret])]
        for (const [index, text] of restore(wanted).entries()) keep(wanted[index] ?? '', text)
      }
      return texts.get(secret) ?? ''
    },
  }
}

export function windowMembers(main: MainProcess): WindowMembers {
  return {
    close: () => main.send('win-op-close'),
    hide: () => main.send('win-op-hide'),
    show: () => main.send('win-op-show'),
    toggleMax: () => main.send('win-op-toggle-max'),
    maximize: () => main.send('win-op-max'),
    unmaximize: () => main.send('win-op-unmax'),
    minimize: () => main.send('win-op-mini'),
    top: () => main.send('win-op-top'),
    untop: () => main.send('win-op-untop'),
    setTitle: (title) => main.send('win-op-title', title),
    setSize: (width, height) => main.send('win-op-size', width, height),
    showItemInFolderKeepOpen: (path) => main.ask('win-op-show-item-in-folder', path),
    ...main.direct('isMaximized', 'getSize'),
  }
}

export function environmentMembers({ constants }: MainProcess): EnvironmentMembers {
  const { flags, paths, versions, updatePKGName, firstCorePort, devConfig } = constants
  return { ...flags, ...paths, versions, updatePKGName, firstCorePort, devConfig, port: () => constants.port }
}

export function openingMembers(main: MainProcess): OpeningMembers {
  return {
    openExternal: (url) => main.send('bridge:open-external', url),
    showItemInFolder: (path) => main.send('bridge:show-item-in-folder', path),
    ...main.deferred('openPath'),
  }
}

export function languageMembers({ constants }: MainProcess): LanguageMembers {
  return { getLanguage: () => constants.language, getLocale: () => constants.locale }
}

/** What a log line can show of the value: errors and odd objects would travel as "{}" or not at all. */
function readable(value: unknown): unknown {
  if (value instanceof Error) return value.stack ?? value.message
  if (typeof value !== 'object' || value === null) return value === undefined ? 'undefined' : value
  try {
    return JSON.parse(JSON.stringify(value)) as unknown
  } catch {
    return Object.prototype.toString.call(value)
  }
}
