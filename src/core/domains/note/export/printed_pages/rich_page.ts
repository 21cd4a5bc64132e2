import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { RichAttachment } from '../../../../../base/model/note_model.ts'
import { MISSING_PICTURE } from '../../../../../base/note_export/print_jobs.ts'
import { isBareName } from '../../../../../base/outside_names.ts'
import { unescapeStoredHtml } from '../../../../../base/stored_html.ts'
import { fileAddress } from '../../../../../base/utils/path_text.ts'

const LARGEST = 'max-height: 800px'
const IMAGE = /<img\b(?:"[^"]*"|'[^']*'|[^>"'])*>/gi
const STORED_NAME = /\sdata-mce-jmq-id\s*=\s*(?:"([^"]+)"|'([^']+)')/i
const SOURCE = /\ssrc\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/i
const STYLE = /\sstyle\s*=\s*(?:"([^"]*)"|'([^']*)')/i

interface NotePictures {
  readonly resPath: string
  readonly attachments?: readonly RichAttachment[] | undefined
}

/** A note's text as it is printed. Pictures without a stored name, which come from the internet, stay as they are. */
export function printedHtml(html: unknown, pictures: NotePictures): string {
  return readableHtml(html).replace(IMAGE, (image) => {
    const name = storedNameOf(image)
    if (!name) return image
    const path = pathOf(name, pictures) ?? join(pictures.resPath, isBareName(name) ? name : '')
    const [, first, second] = STYLE.exec(image) ?? []
    return pointAt(image.replace(STYLE, ''), path, ` style="${limitedStyle(first ?? second ?? '')}"`)
  })
}

/** The same for a picture of the whole note, in which another one stands for those that are missing. */
export function picturedHtml(html: unknown, pictures: NotePictures & { readonly missing: string }): string {
  return readableHtml(html).replace(IMAGE, (image) => {
    const name = storedNameOf(image)
    if (!name) return image
    const path = pathOf(name, pictures)
    return path ? pointAt(image, path) : pointAt(image, pictures.missing, '', MISSING_PICTURE)
  })
}

/** An empty line keeps its height. */
const readableHtml = (html: unknown): string =>
  unescapeStoredHtml(typeof html === 'string' ? html : '')
    .replaceAll('&zwnj;', '')
    .replace(/<(p|li|h[1-5])((?:\s[^>]*)?)><\/\1>/gi, '<$1$2>&nbsp;</$1>')

function storedNameOf(image: string): string | undefined {
  const [, first, second] = STORED_NAME.exec(image) ?? []
  return first ?? second
}

/** One from the cloud may still go by an earlier name. */
function pathOf(name: string, { resPath, attachments = [] }: NotePictures): string | undefined {
  const names = [name, attachments.find(({ oldId }) => oldId === name)?.objectName]
  return names.flatMap((one) => (resPath && isBareName(one) ? join(resPath, one) : [])).find(existsSync)
}

function pointAt(image: string, path: string, more = '', mark = ''): string {
  const source = ` src="${fileAddress(path)}${mark}"${more}`
  return SOURCE.test(image) ? image.replace(SOURCE, () => source) : image.replace(/^<img/i, (tag) => tag + source)
}

/** Only a turned picture keeps what the editor made of its size. */
function limitedStyle(style: string): string {
  if (!style.includes('transform')) return LARGEST
  const kept = style
    .split(';')
    .map((one) => one.trim())
    .filter((one) => one && !one.startsWith('max-height'))
  return [...kept, LARGEST].join('; ')
}
