export type Fields = Readonly<Record<string, unknown>>

export interface Table<T> {
  /** The members of the file beside its list, in their order; `list` itself keeps only its place. */
  readonly head: Fields
  readonly list: readonly T[]
}

/** The record as a file gives it back: without undefined fields, sharing nothing with the caller, and frozen. */
export function asStored<T extends object>(record: T): T {
  const fields = Object.entries(record).filter(([, value]) => value !== undefined)
  return Object.freeze(
    Object.fromEntries(
      fields.map(([name, value]: [string, unknown]) => [
        name,
        isFrozenValue(value) ? value : deepFreeze(structuredClone(value)),
      ]),
    ),
  ) as T
}

export function deepFreeze<V>(value: V): V {
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.values(value).forEach(deepFreeze)
    Object.freeze(value)
  }
  return value
}

const isFrozenValue = (value: unknown): boolean => typeof value !== 'object' || value === null || Object.isFrozen(value)
