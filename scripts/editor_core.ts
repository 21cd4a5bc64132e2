/**
 * The editor core as one module for the pages. The rich-note editor and the page-text editor live in one window
 * and each needs a manager of its own, so theme, model, icons and plug-ins stand with the core inside one function;
 * every call of it gives a fresh manager and leaves no global name behind.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { Plugin } from 'vite'

/** The core's `lists`, `autoresize`, `searchreplace` and `wordcount` are left out: src/renderer/editor has its own. */
const MODULE_ID = 'virtual:editor-core'
const PLUGINS = ['advlist', 'autolink', 'image', 'insertdatetime', 'link', 'quickbars', 'table', 'visualblocks']
const PARTS = [
  'themes/silver/theme.min.js',
  'models/dom/model.min.js',
  'icons/default/icons.min.js',
  ...PLUGINS.map((name) => `plugins/${name}/plugin.min.js`),
]

export function editorCore(): Plugin {
  return {
    name: 'editor-core',
    resolveId: (id) => (id === MODULE_ID ? `\0${MODULE_ID}` : undefined),
    load: (id) => (id === `\0${MODULE_ID}` ? moduleText() : undefined),
  }
}

function moduleText() {
  const require = createRequire(import.meta.url)
  const read = (name: string) =>
    leaveClickedTable(
      moveSelectionAtOnce(readFileSync(require.resolve(name), 'utf8').replace(/^\/\/# sourceMappingURL=.*$/gm, '')),
    )
  const parts = PARTS.map((part) => `;${read(`hugerte/${part}`)}`).join('\n')
  return `
export function createEditorManager() {
  const module = undefined, exports = undefined, define = undefined
  const before = { hugerte: window.hugerte, hugeRTE: window.hugeRTE }
  delete window.hugerte
  delete window.hugeRTE
  try {
    ;${read('hugerte/hugerte.min.js')}
    ;
    const hugerte = window.hugerte
    ${parts}
    ;
    const tinymce = { addI18n: (_code, texts) => hugerte.addI18n('zh_CN', texts) }
    ;${read('tinymce-i18n/langs6/zh-Hans.js')}
    ;
    return hugerte
  } finally {
    for (const name of ['hugerte', 'hugeRTE']) {
      if (before[name]) window[name] = before[name]
      else delete window[name]
    }
  }
}
`
}

/**
 * The core clears the selection before it sets the next one. In between, the browser tells the input method that the
 * text was left. When the page is slow, that ends the word which somebody has begun meanwhile, and takes letters of it.
 */
function moveSelectionAtOnce(code: string): string {
  return code.replace(
    /\b(\w+)\.removeAllRanges\(\),\1\.addRange\((\w+)\)/g,
    '$1.setBaseAndExtent($2.startContainer,$2.startOffset,$2.endContainer,$2.endOffset)',
  )
}

/** Anyone who presses on a line between cells has the core write all widths or heights, even if the line stays there. */
function leaveClickedTable(code: string): string {
  return code.replace(/\b\w+\.trigger\.adjust(?:Height|Width)\(\w+,(\w+),/g, '$1&&$&')
}
