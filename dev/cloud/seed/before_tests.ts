import { assetFolder } from './assets.ts'

/** No single test waits until the sample notes' files are made; if that fails, only the tests that read them do. */
export function setup(): void {
  try {
    assetFolder()
  } catch {
    // the maker has said why
    console.log('[setup] the sample notes have no files; "node scripts/setup.mjs" installs what making them needs')
  }
}
