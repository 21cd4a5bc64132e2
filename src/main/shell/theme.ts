import type { Session } from './cdp.ts'

type ThemeSource = 'light' | 'dark' | 'system'

const BINDING = 'tellTheme'
const DARK = '(prefers-color-scheme: dark)'

/** Light or dark, as the user set it for the program or for the whole system; pages see it in their styles. */
export class Theme {
  isDark = false
  private source: ThemeSource = 'system'
  private readonly pages = new Set<Session>()
  private readonly onChanged: () => void

  constructor(onChanged: () => void) {
    this.onChanged = onChanged
  }

  /** Takes the word of this page for what the system uses; it lives as long as the browser. */
  async watch(root: Session): Promise<void> {
    await this.add(root)
    root.on('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === BINDING) this.take(payload === 'true')
    })
    await root.send('Runtime.enable')
    await root.send('Runtime.addBinding', { name: BINDING })
    const { result } = await root.send('Runtime.evaluate', {
      expression: `{ const dark = matchMedia('${DARK}')
        dark.addEventListener('change', () => ${BINDING}(String(dark.matches)))
        dark.matches }`,
    })
    this.take(result.value === true)
  }

  async setSource(source: ThemeSource): Promise<void> {
    this.source = source
    await Promise.all([...this.pages].map((page) => this.apply(page)))
  }

  async add(page: Session): Promise<void> {
    this.pages.add(page)
    if (this.source !== 'system') await this.apply(page)
  }

  remove(page: Session): void {
    this.pages.delete(page)
  }

  private take(isDark: boolean): void {
    if (isDark === this.isDark) return
    this.isDark = isDark
    this.onChanged()
  }

  private async apply(page: Session): Promise<void> {
    const value = this.source === 'system' ? '' : this.source
    await page.send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-color-scheme', value }] })
  }
}
