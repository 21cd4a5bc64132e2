import { cutText } from './string_utils.ts'

/** A name that no file bears yet, for several files of one title in one folder. `ending` begins with the dot. */
export function freeName(stem: string, ending: string, isTaken: (name: string) => boolean): string {
  let free = stem
  while (isTaken(free + ending)) free += '(1)'
  return free + ending
}

/** File systems take 255 bytes, and people write titles as long as they like. */
export const shortTitle = (title: string): string => cutText(title, 64)
