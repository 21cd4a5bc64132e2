import type { Plugin } from 'vite'

const AFTER_A_SIBLING = />\s*\*\s*\+\s*\*/g

/**
 * While any sheet has a rule for `* + *`, each element that joins others makes the browser restyle everything beside it,
 * down to the last letter. The same rule without siblings costs nothing.
 */
export const siblingRules: Plugin = {
  name: 'sibling-rules',
  enforce: 'pre',
  transform: {
    filter: { id: /\.css(?:$|\?)/ },
    handler: (code) => code.replace(AFTER_A_SIBLING, '> :where(:not(:first-child))'),
  },
}
