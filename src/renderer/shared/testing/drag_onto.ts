import { expect } from 'vitest'
import { type Locator, userEvent } from 'vitest/browser'

/** The target has to take the drag at once: the pointer may be let go right after its first step onto it. */
export async function dragOnto(source: Locator, target: Locator): Promise<void> {
  let isTaken = false
  const note = ({ defaultPrevented }: DragEvent) => void (isTaken = defaultPrevented)
  document.addEventListener('dragenter', note)
  await userEvent.dragAndDrop(source, target)
  document.removeEventListener('dragenter', note)
  expect(isTaken).toBe(true)
}
