/**
 * Names that come from requests, the cloud or files, before they become part of a path. A name that fails here
 * is treated as one that does not exist; it is never repaired.
 */

/** Names one entry of one folder, and cannot leave it. */
export function isBareName(name: unknown): name is string {
  return typeof name === 'string' && name !== '' && name !== '.' && name !== '..' && !/[/\\\0]/.test(name)
}

/**
 * A note's id names its folder in the user's data folder, beside the stores: so it must not begin with a dot
 * (hidden stores) nor be the name of something else that lives there.
 */
export function isNoteFolderName(noteId: unknown, reserved: ReadonlySet<string>): noteId is string {
  return isBareName(noteId) && !noteId.startsWith('.') && !reserved.has(noteId.toLowerCase())
}

/** The name itself, or an error that names what was refused; for places where going on would touch a wrong file. */
export function bareName(name: unknown): string {
  if (isBareName(name)) return name
  throw new Error(`not a file name: ${JSON.stringify(name)}`)
}
