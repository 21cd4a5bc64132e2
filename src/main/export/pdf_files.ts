import { readFile, rename, rm, writeFile } from 'node:fs/promises'
import { PDFDict, PDFDocument, PDFHexString, PDFName } from '@cantoo/pdf-lib'

const LABEL = PDFName.of('AIGC')

/** One document of all pages, in the order of the files. */
export async function mergePDFs(files: readonly string[], target: string): Promise<void> {
  const merged = await PDFDocument.create()
  for (const file of files) {
    const source = await PDFDocument.load(await readFile(file), { updateMetadata: false })
    for (const page of await merged.copyPages(source, source.getPageIndices())) merged.addPage(page)
  }
  await writeFile(target, await merged.save())
}

/** Puts the machine-readable label of AI content into the document's information, and reads it back. */
export async function appendAigcMetadataToPdf(path: string, label: object): Promise<void> {
  const text = JSON.stringify(label)
  const beside = `${path}.aigc-${process.pid}-${Date.now()}.tmp`
  try {
    const document = await PDFDocument.load(await readFile(path), { updateMetadata: false })
    informationOf(document, true)?.set(LABEL, PDFHexString.fromText(text))
    await writeFile(beside, await document.save({ useObjectStreams: false }))
    if ((await readAigcLabel(beside)) !== text) throw new Error('PDF AIGC 隐式标识写入校验失败')
    await rename(beside, path)
  } finally {
    await rm(beside, { force: true }).catch(() => undefined) // a leftover that harms nobody
  }
}

export async function readAigcLabel(path: string): Promise<string | undefined> {
  const document = await PDFDocument.load(await readFile(path), { updateMetadata: false })
  return informationOf(document)?.lookupMaybe(LABEL, PDFHexString)?.decodeText()
}

function informationOf({ context }: PDFDocument, isWanted = false): PDFDict | undefined {
  const { trailerInfo } = context
  const found = context.lookupMaybe(trailerInfo.Info, PDFDict)
  if (found || !isWanted) return found
  const made = context.obj({})
  trailerInfo.Info = context.register(made)
  return made
}
