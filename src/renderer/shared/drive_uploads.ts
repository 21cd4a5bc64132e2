/** Whether a file is on its way to the cloud drive, as every window can see; a lock ends with the window that holds it. */
const LOCK = 'drive-upload'

export const asDriveUpload = (upload: () => Promise<void>): Promise<void> =>
  navigator.locks.request(LOCK, { mode: 'shared' }, upload)

export async function isDriveUploading(): Promise<boolean> {
  const { held = [] } = await navigator.locks.query()
  return held.some(({ name }) => name === LOCK)
}
