import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp } from 'vue'
import PdfViewer from './pdf_viewer.vue'

test('what is copied can be searched, and copying nothing keeps it', async () => {
  const [root, field] = [document.createElement('div'), document.createElement('textarea')]
  root.style.cssText = 'display: flex; height: 300px' // the browser copies nothing of what has no room
  document.body.append(root, field)
  const app = createApp(PdfViewer, { notes: Promise.resolve(), isOutlineShown: false, areNotesShown: false })
  app.mount(root)
  onTestFinished(() => {
    app.unmount()
    document.body.replaceChildren()
  })
  const pages = root.querySelector('.pdfViewer')!
  // radicals, as browsers print them, and signs that stay as they are
  pages.textContent = '\u2F08靠在\u2ED4边，\u2EC5\u2F9B（１）①\uFB01\0\u2E80'
  const selection = getSelection()!
  selection.selectAllChildren(pages)
  await userEvent.keyboard('{Control>}c{/Control}')
  selection.collapse(pages, 0)
  await userEvent.keyboard('{Control>}c{/Control}')
  field.focus()
  await userEvent.keyboard('{Control>}v{/Control}')
  expect(field.value).toBe('人靠在门边，见走（１）①fi⺀')
})
