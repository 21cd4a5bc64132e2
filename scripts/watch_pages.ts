/** Builds the pages whenever one of their sources changes, and then touches the file on which the program reloads. */
import { writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { build, type Plugin } from 'vite'

const stamp = process.env.STRIVO_RELOAD_STAMP
if (!stamp) throw new Error('started by: npm start -- --watch')

let isFirst = true
const announce: Plugin = {
  name: 'announce',
  writeBundle() {
    // the first build only finds the files to watch; the program has these pages already
    if (!isFirst) writeFileSync(stamp, String(Date.now()))
    console.log(isFirst ? '[watch] watching the pages' : '[watch] the pages have changed; the windows reload')
    isFirst = false
  },
}

process.on('disconnect', () => process.exit())
await build({
  root: resolve(import.meta.dirname, '..'),
  logLevel: 'warn',
  plugins: [announce],
  // open windows still load their lazy chunks from the folder
  build: { watch: {}, emptyOutDir: false, reportCompressedSize: false },
})
