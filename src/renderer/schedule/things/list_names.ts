/** The first free name of the form "清单1"; "+3" counts as 3. */
export function newListName(names: readonly string[]): string {
  const taken = new Set(names.map((name) => /^清单\+?(0|[1-9]\d*)$/.exec(name)?.[1]))
  let number = 1
  while (taken.has(String(number))) number += 1
  return `清单${number}`
}
