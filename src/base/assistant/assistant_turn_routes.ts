/** The routes of what a turn works with: the workspace, the user's commands and Python. */
import type { Refusal } from './assistant_routes.ts'

export interface AssistantTurnRoutes {
  'GET /orvel-workspace': { params: {}; data: ({ success: true } & OrvelWorkspaceInfo) | Refusal }
  'GET /commands': { params: {}; data: { success: true; commands: readonly CommandPromptEntry[] } }
  'POST /commands': { params: CommandSaveRequest; data: { success: true; command?: CommandPromptEntry } | Refusal }
  'GET /runtime/python/status': { params: {}; data: PythonAnswer }
  'POST /runtime/python/ensure': { params: { allowInstall?: boolean }; data: PythonAnswer }
}

type PythonAnswer = { status?: PythonRuntimeStatus } & ({ success: true } | Refusal)

export interface OrvelWorkspaceInfo {
  /** Absolute, with "/" on every system. */
  readonly rootPath: string
  /** The same folder: there are no folders by date. */
  readonly dailyPath: string
  readonly date: string
}

export interface CommandPromptEntry {
  readonly id: string
  readonly name: string
  readonly displayName: string
  readonly description: string
  readonly source: 'cache'
  readonly relativePath: string
  readonly hidden: boolean
}

export interface CommandSaveRequest {
  readonly name?: string
  readonly body?: string
  /** A whole Markdown file; it takes the place of `body`. */
  readonly content?: string
  readonly displayName?: string
  readonly description?: string
  readonly hidden?: boolean
  readonly overwrite?: boolean
  /** Another text under this name is the user's own: it is kept beside the new file. */
  readonly setsOtherAside?: boolean
}

export type PythonRuntimeSource =
  | 'managed'
  | 'bundled'
  | 'bundled-dev'
  | 'system-py'
  | 'system-python3'
  | 'system-python'
  | 'unavailable'

export interface PythonRuntimeStatus {
  readonly available: boolean
  readonly source: PythonRuntimeSource
  readonly platformKey: string
  /** Empty for an interpreter of the computer. */
  readonly pythonDir: string
  readonly pythonExe: string
  readonly pythonArgs: readonly string[]
  readonly pythonCommand: string
  readonly version: string
  readonly managedDir: string
  readonly archivePath: string
  readonly installable: boolean
  /** Also of an available interpreter, when document packages are missing. */
  readonly error?: string
  readonly missingModules?: readonly string[]
}
