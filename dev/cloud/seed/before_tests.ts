import { assetFolder } from './assets.ts'

/** No single test waits until the sample notes' files are made. */
export function setup(): void {
  assetFolder()
}
