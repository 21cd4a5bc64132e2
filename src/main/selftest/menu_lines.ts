/** Finds the lines of a menu on the screen. They lie in a closed tree, which only the browser's own tools can enter. */
import { MENU_LINES } from '#selftest_in_page'
import type { SelftestMenuLine } from '../../base/selftest.ts'
import type { ShellWindow } from '../shell/window.ts'

/** Empty while the window shows no menu. */
export async function readMenuLines({ session }: ShellWindow): Promise<SelftestMenuLine[]> {
  const objectGroup = 'selftest-menu'
  const expression = `document.querySelector(':root > :popover-open:last-of-type')`
  try {
    const { objectId } = (await session.send('Runtime.evaluate', { expression, objectGroup })).result
    if (!objectId) return []
    const [tree] = (await session.send('DOM.describeNode', { objectId, pierce: true })).node.shadowRoots ?? []
    if (!tree) return []
    const { object } = await session.send('DOM.resolveNode', { backendNodeId: tree.backendNodeId, objectGroup })
    const { result } = await session.send('Runtime.callFunctionOn', {
      objectId: object.objectId,
      functionDeclaration: MENU_LINES,
      arguments: [{ objectId: object.objectId }],
      returnByValue: true,
    })
    return Array.isArray(result.value) ? (result.value as SelftestMenuLine[]) : []
  } finally {
    session.tell('Runtime.releaseObjectGroup', { objectGroup })
  }
}
