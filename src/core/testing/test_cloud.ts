import { mkdir, mkdtemp, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import type { Session } from '../../../dev/cloud/control.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

export interface TestCloud extends RunningCloud {
  /** A folder that goes with the cloud. */
  readonly folder: string
  /** An account with one login. */
  readonly session: Session
}

/**
 * A cloud for the modules of this process. The endpoint table is read when it loads, so whatever imports it is
 * imported after this call: `const { tagApi } = await import('./tag_api.ts')`.
 */
export async function startTestCloud(): Promise<TestCloud> {
  const cloud = await startCloud()
  const folder = await mkdtemp(join(tmpdir(), 'core-cloud-'))
  await mkdir(join(folder, 'strivo'))
  await writeFile(join(folder, 'strivo/dev.config'), cloud.url)
  process.env.APPDATA = folder
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const close = async () => {
    await cloud.close()
    await removeFolder(folder)
  }
  return { ...cloud, folder, session: cloud.control.logIn({ userId }), close }
}
