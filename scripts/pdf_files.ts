/**
 * Copies what the PDF library loads when a document needs it beside the pages: its worker, character maps, standard fonts, decoders.
 */
import { globSync, readFileSync } from 'node:fs'
import { relative } from 'node:path'
import type { Plugin } from 'vite'

const PACKAGE = 'node_modules/pdfjs-dist'

export const pdfFiles: Plugin = {
  name: 'pdf-files',
  generateBundle() {
    for (const file of globSync(`${PACKAGE}/{LICENSE,build/pdf.worker.min.mjs,{cmaps,standard_fonts,wasm,iccs}/*}`)) {
      // the interpreter for scripts in documents, which stay off
      if (/quickjs/i.test(file)) continue
      this.emitFile({ type: 'asset', fileName: `pdfjs/${relative(PACKAGE, file)}`, source: readFileSync(file) })
    }
  },
}
