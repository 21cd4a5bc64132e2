import type { NoteEditor } from '../types.ts'

const IN_APP = /micromessenger|qqtheme|qq\//i
const LOOK_MS = 60
const FRAME_MS = 4000
const SHEETS_MS = 6000

/** The browsers inside WeChat and QQ may never report that the frame or a style sheet has loaded. */
export function setupInAppStart(editor: NoteEditor, userAgent = navigator.userAgent): void {
  if (!IN_APP.test(userAgent)) return
  let since: number | undefined
  const look = setInterval(() => {
    const frame = editor.iframeElement
    if (!frame?.srcdoc) return
    since ??= Date.now()
    const page = frame.contentDocument
    const isReady = page?.body?.getAttribute('data-id') === editor.id && page.readyState !== 'loading'
    if (!isReady && Date.now() - since < FRAME_MS) return
    clearInterval(look)
    frame.dispatchEvent(new Event('load'))
  }, LOOK_MS)
  editor.on('PreInit remove', () => clearInterval(look))
  editor.on('PreInit', () => {
    for (const loader of [editor.dom.styleSheetLoader, editor.ui.styleSheetLoader]) {
      const loadAll = loader.loadAll.bind(loader)
      loader.loadAll = (addresses) => {
        const late = Promise.withResolvers<string[]>()
        const limit = setTimeout(() => late.resolve([]), SHEETS_MS)
        return Promise.race([loadAll(addresses), late.promise]).finally(() => clearTimeout(limit))
      }
    }
  })
}
