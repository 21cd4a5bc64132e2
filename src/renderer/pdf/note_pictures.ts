const TRIES = 6
const FIRST_WAIT_MS = 500

/** The pictures of a book that is opened for the first time are still on their way. */
export function tryAgain({ target }: Event): void {
  const picture = target as HTMLImageElement
  const tried = Number(picture.dataset['tried'] ?? 0)
  if (tried >= TRIES) return
  picture.dataset['tried'] = String(tried + 1)
  const address = picture.src
  setTimeout(
    () => {
      if (picture.src === address) picture.src = address
    },
    FIRST_WAIT_MS * 2 ** tried,
  )
}

const SAMPLE_PX = 160
const INK_ALPHA = 40

/** Handwriting for a whole page is mostly empty: shows the part where there is some. */
export function cropToInk({ target }: Event): void {
  const picture = target as HTMLImageElement
  const width = SAMPLE_PX
  const height = Math.round((SAMPLE_PX * picture.naturalHeight) / picture.naturalWidth)
  const drawing = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })
  if (!drawing) return
  drawing.drawImage(picture, 0, 0, width, height)
  const { data } = drawing.getImageData(0, 0, width, height)
  let [left, top, right, bottom] = [width, height, 0, 0]
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if ((data[(y * width + x) * 4 + 3] ?? 0) < INK_ALPHA) continue
      ;[left, top, right, bottom] = [
        Math.min(left, x),
        Math.min(top, y),
        Math.max(right, x + 1),
        Math.max(bottom, y + 1),
      ]
    }
  }
  if (right <= left) return
  const insets = [top / height, 1 - right / width, 1 - bottom / height, left / width]
  picture.style.setProperty('object-view-box', `inset(${insets.map((share) => `${share * 100}%`).join(' ')})`)
}
