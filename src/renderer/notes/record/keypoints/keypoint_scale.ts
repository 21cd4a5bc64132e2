/** Key points have the sizes of the notebook's page: one rem is 100 of its pixels. */

export type KeypointOrientation = 'auto' | 'landscape' | 'portrait'

const PORTRAIT_WIDTH = 1404
const LANDSCAPE_WIDTH = 1872
/** By then a turned screen has its new size. */
const SETTLED_MS = 200

let orientation: KeypointOrientation = 'auto'
let isInstalled = false

export function installKeypointScale(): void {
  refresh()
  if (isInstalled) return
  isInstalled = true
  window.addEventListener('resize', refresh)
  window.addEventListener('orientationchange', refresh)
  window.visualViewport?.addEventListener('resize', refresh)
  window.screen.orientation.addEventListener('change', refresh)
  document.addEventListener('DOMContentLoaded', refresh)
}

export function setKeypointOrientation(wanted: KeypointOrientation = 'auto'): void {
  orientation = wanted
  refresh()
}

/** The size of a design pixel on this page. */
export const getKeypointScale = (): number =>
  document.documentElement.clientWidth / (isLandscape() ? LANDSCAPE_WIDTH : PORTRAIT_WIDTH)

const isLandscape = () =>
  orientation === 'auto' ? window.innerWidth > window.innerHeight : orientation === 'landscape'

function refresh(): void {
  apply()
  window.requestAnimationFrame(apply)
  window.setTimeout(apply, SETTLED_MS)
}

function apply(): void {
  const { documentElement: root, body } = document
  root.style.fontSize = `${getKeypointScale() * 100}px`
  body.classList.toggle('landscape', isLandscape())
  if (isLandscape()) body.style.setProperty('--percent-num', String(window.innerHeight / root.clientWidth))
  else body.style.removeProperty('--percent-num')
}
