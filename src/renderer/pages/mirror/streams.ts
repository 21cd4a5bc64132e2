import { PICTURE_HEADER } from '../../../base/mirror.ts'

/** Always asks for the newest picture, as soon as the last one has come. Fulfilled when the cast is over. */
export async function followPictures(
  stream: string,
  onPicture: (picture: ArrayBuffer) => void,
  signal: AbortSignal,
): Promise<void> {
  for (let number = '0'; ;) {
    const response = await fetch(`${stream}/picture/${number}`, { signal })
    if (!response.ok) return
    number = response.headers.get(PICTURE_HEADER) ?? '0'
    onPicture(await response.arrayBuffer())
  }
}

export async function followSound(
  stream: string,
  onSound: (bytes: Uint8Array) => void,
  signal: AbortSignal,
): Promise<void> {
  const { body, ok } = await fetch(`${stream}/sound`, { signal })
  const reader = ok ? body?.getReader() : undefined
  for (let part = await reader?.read(); part?.value; part = await reader?.read()) onSound(part.value)
}
