/** Keeps the ways by which text becomes live markup in a page to the few modules that are made for it. */
import { globSync, readFileSync } from 'node:fs'
import { resolve, sep } from 'node:path'

interface Rule {
  readonly finds: RegExp
  readonly instead: string
  /** The modules that may, each with the reason why nothing from outside runs there. */
  readonly except: Readonly<Record<string, string>>
}

const CLEANER = 'src/renderer/shared/html/clean_html.ts'
const FRAME = 'src/renderer/shared/html/sandboxed_frame.vue'

const RULES: readonly Rule[] = [
  {
    finds:
      /\bv-html\b|\b(?:inner|outer)HTML['"\]]*(?:\s*(?:\+|\?\?|\|\|)?=(?!=)|:(?! string\b))|\b(?:insertAdjacentHTML|createContextualFragment|setHTMLUnsafe)\b|\b(?:document|doc|\w+Document)\??\.write(?:ln)?\(|dangerously-?use-?html-?string|\braw-content\b/gi,
    instead: `use setHtml or v-clean-html of ${CLEANER}; to read markup only, DOMParser`,
    except: {
      [CLEANER]: 'takes cleaned markup only',
      'src/renderer/shared/reset_message.ts': 'calls the cleaner',
      'src/renderer/icons/ai_svg.ts': 'our own icons',
      'src/renderer/icons/glyph_sprite.ts': 'our own icons',
      'src/renderer/editor/menus/icons.ts': 'our own icons',
      'src/renderer/editor/behaviour/insert_html.ts': "has passed the editor's schema",
      'src/renderer/editor/behaviour/undo_levels.ts': 'stood in the editor before',
      'src/renderer/editor/behaviour/fast_save.ts': 'a document that is never shown',
      'src/renderer/editor/model/markdown.ts': 'a document that is never shown',
      'src/renderer/editor/model/clipboard_html.ts': 'a textarea, which reads no tags',
    },
  },
  {
    finds: /['"]dompurify['"]/g,
    instead: `make an HtmlCleaner of ${CLEANER}`,
    except: { [CLEANER]: 'is the cleaner' },
  },
  {
    finds: /<iframe\s|createElement\(['"]iframe['"]\)|\bsrcdoc\s*[=:](?!=)|allow-same-origin/g,
    instead: `use ${FRAME}, or the window's setView for a website`,
    except: {
      [FRAME]: 'is the frame',
      'src/main/shell/outside_view.ts': 'web addresses only, which keep their own origin',
      'src/renderer/pages/login/wechat_widget.ts': 'a data address, which has an origin of its own',
    },
  },
]

const root = resolve(import.meta.dirname, '..')
const files = globSync('src/{renderer,page_bridge,note_format,mirror,main}/**/*.{ts,vue,html}', { cwd: root })
const offences = files
  .map((file) => file.split(sep).join('/'))
  .filter((path) => !path.endsWith('.test.ts'))
  .flatMap((path) => {
    const text = readFileSync(resolve(root, path), 'utf8')
    return RULES.filter(({ except }) => !(path in except)).flatMap(({ finds, instead }) =>
      [...text.matchAll(finds)].map(
        (match) => `${path}:${text.slice(0, match.index).split('\n').length}: "${match[0].trim()}": ${instead}`,
      ),
    )
  })

for (const line of offences) console.error(line)
if (offences.length) process.exit(1)
