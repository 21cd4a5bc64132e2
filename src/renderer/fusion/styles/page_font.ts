import faces from '@fontsource-variable/noto-sans-sc/index.css?inline'

/** The notebook's font under the name by which pages ask for it, so that lines break alike on every computer. */
export const fontFaces = faces.replaceAll('Noto Sans SC Variable', 'NotoSansCJKsc')

let isInstalled = false

export function installPageFont(): void {
  if (isInstalled) return
  isInstalled = true
  document.head.appendChild(document.createElement('style')).append(fontFaces)
}
