let lastId = 0

/** The time in seconds, strictly rising: the stores refuse or overwrite an item whose id they know. */
export function nextItemId(isTaken: (id: number) => boolean): number {
  let id = Math.max(Math.floor(Date.now() / 1000), lastId + 1)
  while (isTaken(id)) id++
  return (lastId = id)
}
