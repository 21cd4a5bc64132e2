import { existsSync } from 'node:fs'
import { copyFile, link, mkdir, readdir, readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { PRINTED_PICTURES } from '../../../../../base/note_export/print_jobs.ts'
import { withoutCaretSpaces } from '../../../../../base/stored_html.ts'
import { writeWholeFile } from '../../../../../base/node/whole_file.ts'
import { escapeHtmlEntities } from '../../../../../base/utils/string_utils.ts'
import { fileAddress } from '../../../../../base/utils/path_text.ts'
import { uprightPhoto } from '../../../../platform/images/image_utils.ts'
import { LOG_ERR, LOG_INF } from '../../../../platform/logging/core_log.ts'
import { UserContext } from '../../../../platform/runtime/user_context.ts'

type TemplateName = 'rich' | 'complex' | 'record' | 'aigc' | 'mixture_audio'

/** The style sheet of all printed notes. It is built with the pages, which lie beside the core. */
const STYLE = 'renderer/assets/printed_note.css'
const WRITTEN = /^(?:(?:export|mixture-audio-export)-.*\.html(?:\.pictures)?|export-temp)$/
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
    Object.hasOwn(values, part) ? withoutCaretSpaces(values[part] ?? '') : place,
  )
}

/**
 * Each print has a file of its own, which whoever prints it deletes: it holds the note's text. So does it have the
 * pictures from `resPath`: the note may get another folder, or be deleted, before they are drawn.
 */
export async function writePrintedPage(
  html: string,
  prefix: 'export' | 'mixture-audio-export',
  resPath = '',
): Promise<string> {
  const name = `${prefix}-${Date.now()}-${pagesWritten++}.html`
  const path = join(UserContext.getInstance().cachePath, name)
  await writeWholeFile(path, resPath ? await withOwnPictures(html, resPath, path + PRINTED_PICTURES) : html, {
    mode: 0o600,
  })
  return path
}

async function withOwnPictures(html: string, resPath: string, folder: string): Promise<string> {
  const stored = existsSync(resPath) ? await readdir(resPath) : []
  const nameAt = new Map(stored.map((name) => [fileAddress(join(resPath, name)), name]))
  const names = new Set<string>()
  // one pass: a page with its handwriting may have tens of megabytes
  const own = html.replace(/src="(file:[^"]+)"/g, (source, address: string) => {
    const name = nameAt.get(address)
    if (name === undefined) return source
    names.add(name)
    return `src="${fileAddress(join(folder, name))}"`
  })
  if (names.size) await mkdir(folder, { mode: 0o700 })
  for (const name of names) {
    const [source, target] = [join(resPath, name), join(folder, name)]
    // its name says little: one that was pasted is called .png
    const isWritten = await uprightPhoto(source, target).catch(() => false)
    // stored files are replaced and never changed, so a link keeps the picture as it is now
    if (!isWritten) await link(source, target).catch(() => copyFile(source, target))
  }
  return own
}

/** What a crash has left. */
export async function removePrintedPages(): Promise<void> {
  const { cachePath } = UserContext.getInstance()
  try {
    for (const name of await readdir(cachePath))
      if (WRITTEN.test(name)) await rm(join(cachePath, name), { recursive: true, force: true })
  } catch (error) {
    LOG_ERR('[export_helper] pages of an earlier export were left behind', error)
  }
}

function stylePath(): string {
  const built = join(import.meta.dirname, '..', STYLE)
  return existsSync(built) ? built : join(UserContext.getInstance().ctxPath, 'dist', STYLE)
}
