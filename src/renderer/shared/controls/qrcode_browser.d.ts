/** The package's published types would bring Node's globals into the pages. */
declare module 'qrcode/lib/browser.js' {
  export function toDataURL(
    text: string,
    options: { errorCorrectionLevel: 'M'; margin: number; scale: number },
  ): Promise<string>
}
