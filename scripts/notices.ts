/**
 * Writes NOTICES.txt beside the pages: whose libraries, fonts and icons they contain, each with its licence. What the
 * Node processes use stays in packages of its own, which carry their licences themselves.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

const ICONS = 'src/renderer/icons/LICENSE-tabler-icons'
/** Its Chinese texts are in the editor's core, which is put together from files (editor_core.ts). */
const EDITOR_TEXTS = 'node_modules/tinymce-i18n'
const PACKAGE_FOLDER = /^.*\/node_modules\/(?:@[^/]+\/)?[^/]+(?=\/)/
const RULE = `\n\n${'-'.repeat(80)}\n\n`

/** Of an earlier build whose pages stay in the folder. */
let others: readonly string[] = []

export const notices: Plugin = {
  name: 'notices',
  apply: 'build',
  configResolved({ root, build: { outDir, emptyOutDir } }) {
    const file = resolve(root, outDir, 'NOTICES.txt')
    others = emptyOutDir || !existsSync(file) ? [] : readFileSync(file, 'utf8').trim().split(RULE)
  },
  generateBundle(_options, bundle) {
    const assets = Object.values(bundle).flatMap((file) => (file.type === 'asset' ? file.originalFileNames : []))
    const used = [...this.getModuleIds(), ...assets.map((file) => resolve(file))]
    const folders = new Set(used.flatMap((file) => PACKAGE_FOLDER.exec(file.replace(/^\0/, ''))?.[0] ?? []))
    folders.add(EDITOR_TEXTS)
    const icons = `Tabler Icons (MIT)\n\n${readFileSync(ICONS, 'utf8').trim()}`
    const source = [...new Set([...others, ...[...folders].map(noticeOf), icons])]
    source.sort((a, b) => a.localeCompare(b, 'en'))
    this.emitFile({ type: 'asset', fileName: 'NOTICES.txt', source: `${source.join(RULE)}\n` })
  },
}

function noticeOf(folder: string): string {
  const read = (file: string) => readFileSync(join(folder, file), 'utf8').trim()
  const { name, version, license } = JSON.parse(read('package.json')) as Record<string, string>
  const texts = readdirSync(folder).filter((file) => /^(licen[cs]e|copying|notice|ofl)/i.test(file))
  return [`${name} ${version} (${license})`, ...texts.map(read)].join('\n\n')
}
