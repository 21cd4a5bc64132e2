/** A PNG, as a data address. */
export async function drawQrCode(text: string): Promise<string> {
  const { toDataURL } = await import('qrcode/lib/browser.js')
  return toDataURL(text, { errorCorrectionLevel: 'M', margin: 2, scale: 10 })
}
