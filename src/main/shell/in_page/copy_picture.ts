/** Puts a PNG on the clipboard. */
export async function copyPicture(base64: string): Promise<void> {
  const png = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0))
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': new Blob([png], { type: 'image/png' }) })])
}
