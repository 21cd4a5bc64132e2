import { COPY_PICTURE } from '#shell_in_page'
import type { Session } from './cdp.ts'

export type CopyPicture = (png: Uint8Array) => Promise<void>

/** Has the browser put a PNG on the clipboard. */
export async function copyPictureIn(page: Session | undefined, png: Uint8Array): Promise<void> {
  if (!page) throw new Error('The shell has not started')
  // Only a page that has the focus may copy. One that keeps it counts as seen, and never rests.
  await page.send('Emulation.setFocusEmulationEnabled', { enabled: true })
  try {
    const { exceptionDetails } = await page.send('Runtime.evaluate', {
      expression: `(${COPY_PICTURE})("${Buffer.from(png).toString('base64')}")`,
      awaitPromise: true,
      userGesture: true,
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
  } finally {
    page.tell('Emulation.setFocusEmulationEnabled', { enabled: false })
  }
}
