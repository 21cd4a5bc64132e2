import { existsSync } from 'node:fs'
import { readdir, readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { writeWholeFile } from '../../../../../base/node/whole_file.ts'
import { escapeHtmlEntities } from '../../../../../base/utils/string_utils.ts'
import { fileAddress } from '../../../../../base/utils/path_text.ts'
import { LOG_ERR, LOG_INF } from '../../../../platform/logging/core_log.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'

type TemplateName = 'rich' | 'complex' | 'record' | 'aigc' | 'mixture_audio'

/** The style sheet of all printed notes. It is built with the pages, which lie beside the core. */
const STYLE = 'renderer/assets/printed_note.css'
const WRITTEN = /^(?:export|mixture-audio-export)-.*\.html$/
let pagesWritten = 0

/** The template with its places filled: texts of the program and the user's name for the note as text, the rest as HTML. */
export async function fillTemplate(
  name: TemplateName,
  { title, ...parts }: { readonly title: string; readonly [part: string]: string },
): Promise<string> {
  const path = join(UserContext.getInstance().ctxPath, 'platform', 'tpl', `export_${name}_pdf.html`)
  LOG_INF('[export_helper] template', path)
  const values: Readonly<Record<string, string>> = {
    ...parts,
    title: escapeHtmlEntities(title),
    'content-css': fileAddress(stylePath()),
  }
  // in one pass, so that a note named "{content}" stays one
  return (await readFile(path, 'utf8')).replace(/\{([a-z-]+)\}/gi, (place, part: string) =>
    Object.hasOwn(values, part) ? (values[part] ?? '') : place,
  )
}

/** Each print has a file of its own, which whoever prints it deletes: it holds the note's text. */
export async function writePrintedPage(html: string, prefix: 'export' | 'mixture-audio-export'): Promise<string> {
  const name = `${prefix}-${Date.now()}-${pagesWritten++}.html`
  const path = join(UserContext.getInstance().cachePath, name)
  await writeWholeFile(path, html, { mode: 0o600 })
  return path
}

/** What a crash has left. */
export async function removePrintedPages(): Promise<void> {
  const { cachePath } = UserContext.getInstance()
  try {
    for (const name of await readdir(cachePath))
      if (WRITTEN.test(name)) await rm(join(cachePath, name), { force: true })
  } catch (error) {
    LOG_ERR('[export_helper] pages of an earlier export were left behind', error)
  }
}

function stylePath(): string {
  const built = join(import.meta.dirname, '..', STYLE)
  return existsSync(built) ? built : join(UserContext.getInstance().ctxPath, 'dist', STYLE)
}
