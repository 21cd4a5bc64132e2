/** Does the work at the first call only, and keeps its result. */
export function once<Args extends unknown[], T>(work: (...args: Args) => T): (...args: Args) => T {
  let done: { readonly result: T } | undefined
  return (...args) => (done ??= { result: work(...args) }).result
}
