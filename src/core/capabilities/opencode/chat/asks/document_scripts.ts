/** The commands with which the document skills read and write documents. They need no question for the user's own files. */
import { existsSync } from 'node:fs'
import { isAbsolute, join } from 'node:path'
import { isReallyInside } from '../../common/path/file_placement.ts'
import { fromAskableCommand } from '../../function_tools/askable_command.ts'
import { collectBuiltinSkillRootCandidates } from '../../skills/skill_utils.ts'
import type { RuntimeRef } from '../runtime/runtime_bootstrap.ts'
import type { Turn } from '../turn/turn.ts'
import { isGivenDocument } from './given_files.ts'
import { SHELL_WORD, unquote } from './shell_words.ts'

const VARIABLE = String.raw`\$(?:PYTHON|\{PYTHON(?::-python3?)?\})`
const PYTHON = `(?:python3?|${VARIABLE}|"${VARIABLE}")`
const READING = new RegExp(String.raw`^${PYTHON} (${SHELL_WORD}) (?:docx|xlsx|pptx|pdf) (${SHELL_WORD})(?: \d+)?$`, 'u')
/** The text comes as a literal, up to the first line that consists of its mark. */
const WRITING = new RegExp(String.raw`^${PYTHON} (${SHELL_WORD}) (${SHELL_WORD}) <<(['"])(\w+)\3\n([^]*)$`, 'u')

interface ScriptRun {
  readonly name: 'extract_text.py' | 'write_document.py'
  readonly script: string
  readonly file: string
}

export async function isDocumentCommandAllowed(command: string, turn: Turn, runtime: RuntimeRef): Promise<boolean> {
  const run = parseDocumentCommand(fromAskableCommand(command))
  const workspace = turn.prepared?.workspace?.dailyPath
  if (!run || !isAbsolute(run.file) || !isOwnScript(run, workspace)) return false
  // Writing never replaces a file.
  if (workspace && isReallyInside(run.file, workspace)) return true
  return isGivenDocument(run.file, turn, runtime)
}

/** Undefined for everything that could also run something else. */
export function parseDocumentCommand(command: string): ScriptRun | undefined {
  const text = command.trim()
  const reading = READING.exec(text)
  if (reading) return { name: 'extract_text.py', script: unquote(reading[1]), file: unquote(reading[2]) }
  const [, script, file, , mark, rest = ''] = WRITING.exec(text) ?? []
  const lines = rest.split('\n')
  if (!mark || lines.indexOf(mark) !== lines.length - 1) return undefined
  return { name: 'write_document.py', script: unquote(script), file: unquote(file) }
}

/** Not one that the agent itself has written into the workspace. */
function isOwnScript({ name, script }: ScriptRun, workspace: string | undefined): boolean {
  if (!isAbsolute(script) || (workspace && isReallyInside(script, workspace))) return false
  const folders = collectBuiltinSkillRootCandidates().map((root) => join(root, 'document_scripts'))
  return folders.some((folder) => existsSync(join(folder, name)) && isReallyInside(script, join(folder, name)))
}
