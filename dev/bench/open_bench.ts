import { buildStale } from '../../scripts/build_stale.ts'
import { ProgramProcess } from '../../src/main/testing/program_process.ts'
import { type RunningCloud, startCloud } from '../cloud/cloud.ts'

interface Bench {
  readonly cloud: RunningCloud
  /** Not started yet, so that its folders and variables can be prepared. */
  readonly program: ProgramProcess
  readonly userId: string
}

/** What a benchmark of the whole program begins with: a fresh build, a cloud with one account, and a computer. */
export async function openBench(): Promise<Bench> {
  await buildStale()
  const cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  return { cloud, program: new ProgramProcess(cloud.url), userId }
}
