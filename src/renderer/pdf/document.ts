import { getDocument, GlobalWorkerOptions, type PDFDocumentProxy } from 'pdfjs-dist'

/** A build lays these files beside the pages (scripts/pdf_files.ts). */
const LIBRARY_FILES = import.meta.env.DEV ? '/node_modules/pdfjs-dist/' : './pdfjs/'

const addressOf = (path: string): string => new URL(LIBRARY_FILES + path, document.baseURI).href

// the library itself would start a worker of a local page from a blob, which the page's content policy refuses
GlobalWorkerOptions.workerPort = new Worker(addressOf('build/pdf.worker.min.mjs'), { type: 'module' })

/** Nothing comes from the network: character maps, fonts and decoders are the program's own. */
export async function openPdf(address: string): Promise<PDFDocumentProxy> {
  const answer = await fetch(address)
  return getDocument({
    data: await answer.arrayBuffer(),
    cMapUrl: addressOf('cmaps/'),
    standardFontDataUrl: addressOf('standard_fonts/'),
    wasmUrl: addressOf('wasm/'),
    iccUrl: addressOf('iccs/'),
  }).promise
}
