/** The file dialogs of Windows and macOS. */
import { existsSync, statSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, resolve } from 'node:path'
import { language } from '../../base/locales/lang.ts'
import type { FilePicker, FileRequest } from './file_dialogs.ts'
import { POWERSHELL_UNSEEN_WINDOW, runOsascript, runPowerShell } from './interpreters.ts'

const WINDOWS_DIALOG = `${POWERSHELL_UNSEEN_WINDOW}
$request = [IO.File]::ReadAllText($env:STRIVO_INPUT) | ConvertFrom-Json
[Windows.Forms.Application]::EnableVisualStyles()
if ($request.kind -eq 'folder') {
  $dialog = New-Object Windows.Forms.FolderBrowserDialog
  $dialog.Description = $request.title
  $dialog.SelectedPath = $request.folder
} else {
  if ($request.kind -eq 'save') { $dialog = New-Object Windows.Forms.SaveFileDialog }
  else { $dialog = New-Object Windows.Forms.OpenFileDialog -Property @{ Multiselect = $request.isMultiple } }
  $dialog.Title = $request.title
  $dialog.Filter = $request.filter
  $dialog.InitialDirectory = $request.folder
  $dialog.FileName = $request.name
}
$paths = @()
if ($dialog.ShowDialog($owner) -eq 'OK') {
  if ($request.kind -eq 'folder') { $paths = @($dialog.SelectedPath) } else { $paths = $dialog.FileNames }
}
$bytes = $utf8.GetBytes($paths -join [char]10)`

export const askWindows: FilePicker = (request) =>
  whileBlocked(request, async () => {
    const { filters = [] } = request
    const patterns = (extensions: readonly string[]) => extensions.map((one) => `*.${one}`).join(';')
    const filter = filters.map(({ name, extensions }) => `${name}|${patterns(extensions)}`).join('|')
    const output = await runPowerShell(WINDOWS_DIALOG, JSON.stringify({ ...describe(request), filter }))
    return output.toString().split('\n').filter(Boolean)
  })

const MAC_DIALOG = `
const { kind, isMultiple, title, folder, name, types } = JSON.parse(input)
const app = Application.currentApplication()
app.includeStandardAdditions = true
app.activate()
const options = { withPrompt: title }
if (folder) options.defaultLocation = Path(folder)
const ask = () => {
  if (kind === 'save') return app.chooseFileName({ ...options, defaultName: name })
  if (isMultiple) options.multipleSelectionsAllowed = true
  if (kind === 'folder') return app.chooseFolder(options)
  return app.chooseFile(types.length ? { ...options, ofType: types } : options)
}
try {
  return JSON.stringify([].concat(ask()).map(String))
} catch (error) {
  const userCancelled = -128
  if (error.errorNumber === userCancelled) return '[]'
  throw error
}`

export const askMac: FilePicker = (request) =>
  whileBlocked(request, async () => {
    const types = (request.filters ?? []).flatMap(({ extensions }) => extensions)
    const input = { ...describe(request), types: types.includes('*') ? [] : types }
    const paths: unknown = JSON.parse(await runOsascript(MAC_DIALOG, JSON.stringify(input)))
    return Array.isArray(paths) ? paths.map(String) : []
  })

function describe({ kind, isMultiple, title, defaultPath }: FileRequest) {
  return { kind, isMultiple, title: title || language.strivo, ...placeOf(defaultPath) }
}

/** The folder that is open at first, "" when it is missing, and the proposed name. */
function placeOf(defaultPath: string | undefined): { folder: string; name: string } {
  if (!defaultPath) return { folder: '', name: '' }
  const path = resolve(homedir(), defaultPath)
  if (statSync(path, { throwIfNoEntry: false })?.isDirectory()) return { folder: path, name: '' }
  const folder = dirname(path)
  return { folder: existsSync(folder) ? folder : '', name: basename(path) }
}

/** The dialog is another process's, so nothing but this keeps the user off the window that waits for it. */
async function whileBlocked<T>({ parent }: FileRequest, ask: () => Promise<T>): Promise<T> {
  parent?.countModals(1)
  try {
    return await ask()
  } finally {
    parent?.countModals(-1)
  }
}
