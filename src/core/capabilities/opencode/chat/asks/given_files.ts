/** Which files the user has given a turn: attached, or written as a path in his own message. */
import { homedir } from 'node:os'
import { dirname } from 'node:path'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { resolveHomeDir } from '../../common/path/strivo_paths.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { listPlaces } from '../../common/permission_rules.ts'
import { Places } from '../../common/path/places.ts'
import { decodeUri, trimText } from '../../common/text_utils.ts'
import { isSameOrInsidePath } from '../../../../../base/node/path_inside.ts'
import { normalizeWorkspacePath } from '../../workspace/orvel_workspace.ts'
import { readAttachments } from '../attachments/chat_attachment.ts'
import { stripCommandRenderMarkers } from '../commands/command_prompt.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import { readStoredMessages } from '../session_views.ts'
import type { Turn } from '../turn/turn.ts'

const places = new WeakMap<RuntimeRef, Places>()

/** A quotation was not written by the user, nor was what a page asks by itself. */
export function ownWordsOf({ context: { payload } }: Turn): string {
  return payload.isolatedSession ? '' : stripCommandRenderMarkers(trimText(payload.userMessage, Infinity))
}

/** Private things are open to the agent only when the user has named them, or a tool of ours has. */
export async function mayRead(path: string, turn: Turn, runtime: RuntimeRef): Promise<boolean> {
  const known = places.get(runtime) ?? new Places(listPlaces(runtime.cwd, runtime.server.runtimeRoot), runtime.cwd)
  places.set(runtime, known)
  if (known.isClosed(path)) return false
  if (!known.isPrivate(path) || isAttached(path, turn)) return true
  // A folder that is private itself was named for what is in it; any other one was not named for the keys in it.
  const named = [path, ...foldersAbove(path).filter((folder) => known.isPrivate(folder))]
  return isWritten(named, turn) || isNamedByOfficeTool(path, turn, runtime)
}

/** The very file, not a folder that holds it. */
export const isGivenFile = (path: string, turn: Turn): boolean => isAttached(path, turn) || isWritten([path], turn)

/** In a folder that the user has named, too, or where a tool of ours has found it. */
export async function isGivenDocument(path: string, turn: Turn, runtime: RuntimeRef): Promise<boolean> {
  const isGiven = isAttached(path, turn) || isWritten([path, ...foldersAbove(path)], turn)
  return (isGiven && (await mayRead(path, turn, runtime))) || isNamedByOfficeTool(path, turn, runtime)
}

function isAttached(path: string, { context, prepared }: Turn): boolean {
  const attached = [...readAttachments(context.payload.attachments), ...(prepared?.attachments ?? [])]
  return attached.some((one) => isSamePath(one.path, path))
}

const isWritten = (paths: readonly string[], turn: Turn): boolean => {
  const words = ownWordsOf(turn)
  return paths.some((path) => isPathWritten(words, path))
}

/** Also as "~/…", as a file address, and with a Windows path's other slashes. */
export function isPathWritten(text: string, path: string, home = resolveHomeDir() || homedir()): boolean {
  const plain = (one: string) => one.replaceAll('\\', '/')
  const spellings = [path, ...(path !== home && isSameOrInsidePath(path, home) ? [`~${path.slice(home.length)}`] : [])]
  return [text, decodeUri(text)].some((words) =>
    spellings.some((spelling) => hasWhole(plain(words).replaceAll('file://', ' '), plain(spelling))),
  )
}

/** Not as a part of a longer path. */
function hasWhole(text: string, path: string): boolean {
  // Chinese may follow a path without a blank, unless the path itself ends in Chinese.
  const isEndOpen = (path.codePointAt(path.length - 1) ?? 0) > 127
  for (let at = text.indexOf(path); at >= 0; at = text.indexOf(path, at + 1)) {
    const rest = text.slice(at + path.length)
    const goesOn = /^\/?(?:[\w/-]|\.\w)/.test(rest) || (isEndOpen && /^[\p{L}\p{N}]/u.test(rest))
    if (!goesOn && !/[\w~./-]$/.test(text.slice(Math.max(0, at - 1), at))) return true
  }
  return false
}

/** `strivo_office_read` answers with the place of a document that only the program's own data folder holds. */
async function isNamedByOfficeTool(path: string, turn: Turn, runtime: RuntimeRef): Promise<boolean> {
  const sessions = [turn.sessionId, ...turn.childSessionIds]
  const messages = await Promise.all(sessions.map((session) => readStoredMessages(runtime, session)))
  return messages.flat().some(({ parts }) =>
    parts.some((part) => {
      if (part.type !== 'tool' || part.tool !== 'strivo_office_read' || part.state.status !== 'completed') return false
      return isSamePath(fieldsOf(fieldsOf(parseJson(part.state.output)).data).localPath, path)
    }),
  )
}

const isSamePath = (one: unknown, other: string): boolean =>
  typeof one === 'string' && normalizeWorkspacePath(one) === normalizeWorkspacePath(other)

/** But for the topmost: a lone slash in a message names no folder. */
function foldersAbove(path: string): string[] {
  const folder = dirname(path)
  return dirname(folder) === folder ? [] : [folder, ...foldersAbove(folder)]
}
