import storag from '../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../shared/clients/cloud_http_client.ts'
import { webapi } from '../shared/clients/web_api.ts'

const AT_ONCE = 4
const AGAIN_MS = 60_000

interface Picture {
  readonly path: string
  readonly objectName: string
  /** Somebody still looks at its place. */
  readonly isWanted: () => boolean
  readonly done: (isHere: boolean) => void
}

const waiting: Picture[] = []
const failures = new Map<string, number>()
let running = 0

/**
 * Fetches a picture of a note from the cloud to its place on this computer, and tells whether it is there. The pictures
 * asked for last come first: they are on screen now. One that could not be had is not asked for again at once.
 */
export function fetchPicture(path: string, objectName: string, isWanted: () => boolean): Promise<boolean> {
  if (Date.now() - (failures.get(path) ?? 0) < AGAIN_MS) return Promise.resolve(false)
  return new Promise((done) => {
    waiting.push({ path, objectName, isWanted, done })
    void work()
  })
}

/** Fetches one file of a note from the cloud; throws when it cannot be had. */
export async function downloadObject(dir: 'image' | 'attachment', objectName: string, path: string): Promise<void> {
  const reply = await webapi.getDowloadUrl(storag.getUserId(), dir, objectName)
  const address = isCloudSuccess(reply) && reply.data.data.code ? reply.data.data.url[0] : undefined
  if (!address) throw new Error('the cloud does not have it')
  await shell.downloadFile({ download_url: address, filepath: path })
}

async function work(): Promise<void> {
  if (running >= AT_ONCE) return
  running += 1
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    next.done(next.isWanted() && (await download(next)))
  }
  running -= 1
}

async function download({ path, objectName }: Picture): Promise<boolean> {
  try {
    await downloadObject('image', objectName, path)
    return true
  } catch (error) {
    failures.set(path, Date.now())
    shell.logger.info('[cloud_pictures] a picture is missing', objectName, error)
    return false
  }
}
