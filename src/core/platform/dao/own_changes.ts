/**
 * Records that the cloud keeps whole are changed on several devices. Each remembers which of its fields were changed here
 * since the cloud had it, and only those go over what others have made of it.
 */
interface Tracked {
  readonly localActionV2?: number
  readonly ownChanges?: readonly string[] | undefined
}

/** What every change sets. */
const BOOKKEEPING = new Set(
  'localActionV2 ownChanges lastModified updateTime synTime syncTime cloudDay userId'.split(' '),
)

/** A change made here, with the names of the fields that really differ. */
export function changedHere<T extends Tracked>(record: T, fields: Partial<T>): Partial<T> {
  // Of a record that waits without names the whole is new to the cloud.
  if (record.localActionV2 && !record.ownChanges) return { ...fields, ownChanges: undefined }
  const differs = (name: string) =>
    !BOOKKEEPING.has(name) && JSON.stringify(fields[name as keyof T]) !== JSON.stringify(record[name as keyof T])
  const before = record.localActionV2 ? (record.ownChanges ?? []) : []
  return { ...fields, ownChanges: [...new Set([...before, ...Object.keys(fields).filter(differs)])] }
}

/** The cloud's newest record with what was changed here; still to be sent. */
export function underOwnChanges<T extends Tracked>(local: T, cloud: Partial<T>): T {
  const { localActionV2, ownChanges = [] } = local
  const own = Object.fromEntries(ownChanges.map((name) => [name, local[name as keyof T]]))
  return { ...local, ...cloud, ...own, localActionV2, ownChanges }
}
