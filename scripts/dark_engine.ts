/**
 * The dark theme's engine sets its watch on style sheets up through an inline script, which the pages' content policy
 * refuses. It runs in the page itself, so it can call that function directly.
 */
import type { Plugin } from 'vite'

const INLINE_SCRIPT = /const proxyScript = createOrUpdateScript\("darkreader--proxy"\);.*?proxyScript\.remove\(\);/s
const CALL = 'injectProxy(enableStyleSheetsProxy, enableCustomElementRegistryProxy);'

export const darkEngine: Plugin = {
  name: 'dark-engine',
  apply: 'build',
  transform: {
    filter: { id: /node_modules\/darkreader\/darkreader\.m?js$/ },
    handler(code) {
      if (!INLINE_SCRIPT.test(code)) this.error('darkreader no longer has the inline script that is replaced here')
      return { code: code.replace(INLINE_SCRIPT, CALL), map: null }
    },
  },
}
