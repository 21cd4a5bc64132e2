/** What the random tests have in common: an account with two computers, a cloud that fails, and the story of the walk. */
import { Random } from '../../../dev/bench/random.ts'
import { type RunningCloud, startCloud } from '../../../dev/cloud/cloud.ts'
import type { Fault } from '../../../dev/cloud/server/faults.ts'
import type { CoreStart } from './core_process.ts'
import { SyncDevice } from './sync_device.ts'

export interface WalkOutcome {
  /** What each computer shows at the end; the same when the sync is sound. */
  readonly shown: readonly unknown[]
  readonly isSettled: boolean
  /** Things that are there twice, are gone or have come back. */
  readonly faults: readonly string[]
  /** What was done, for whoever looks for the fault. */
  readonly story: readonly string[]
}

/** Each changes the walk of a seed. */
export type WalkOption =
  /** Every third note is a mind map. */
  | 'maps'
  /** Page notes with pictures of their pages, uploads that overlap, and clocks that differ. */
  | 'twins'
  /** The disk fills up for a moment and cuts files short, and the cloud sends hollow answers. */
  | 'damage'
  /** Many notes wait, and go up slowly while the other computer renames some. */
  | 'queues'
  /** People travel, and with them their computers. */
  | 'journeys'
  /** A notebook changes the same things, or has made notes of its own kinds. */
  | 'notebook'
  /** The cloud refuses calls and loses answers. */
  | 'faults'
  /** Both computers send at the same moment. */
  | 'overlaps'

interface World {
  readonly random: Random
  readonly cloud: RunningCloud
  readonly userId: string
  readonly devices: readonly SyncDevice[]
  readonly options: readonly WalkOption[]
}

const FAULTS: readonly Omit<Fault, 'path'>[] = [
  { cut: 'before' },
  { cut: 'middle' },
  { cut: 'after' },
  { cut: 'after' },
  { code: 500 },
  { status: 502 },
  { delay: 125 },
  { body: 'no JSON' },
]
const ROUNDS = 12

/** `second`: how the second computer differs from the first. */
export async function takeWalk(
  seed: number,
  Walk: new (world: World) => RandomWalk,
  steps: number,
  options: readonly WalkOption[] = [],
  second: CoreStart = {},
): Promise<WalkOutcome> {
  const cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  const open = (start: CoreStart) => SyncDevice.open(cloud, userId, undefined, undefined, start)
  const devices = await Promise.all([open({}), open(second)])
  const walk = new Walk({ random: new Random(seed), cloud, userId, devices, options })
  try {
    return await walk.take(steps)
  } catch (cause) {
    const cores = devices.map(
      ({ core: { child, output } }) => `-- core, ${child.exitCode ?? child.signalCode}\n${output}`,
    )
    throw new Error([`seed ${seed} broke off after:`, ...walk.story, ...cores].join('\n'), { cause })
  } finally {
    await Promise.all(devices.map((device) => device.close()))
    await cloud.close()
  }
}

export abstract class RandomWalk {
  readonly story: string[] = []
  protected readonly faults: string[] = []
  protected readonly random: Random
  protected readonly cloud: RunningCloud
  protected readonly userId: string
  protected readonly devices: readonly SyncDevice[]
  protected readonly start = Date.now()
  private readonly options: readonly WalkOption[]

  constructor({ random, cloud, userId, devices, options }: World) {
    this.random = random
    this.cloud = cloud
    this.userId = userId
    this.devices = devices
    this.options = options
  }

  /** What is there before the first step. */
  protected begin?(): Promise<void>
  protected abstract step(): Promise<void>
  /** Gives "ok" or what has failed. */
  protected abstract sync(device: SyncDevice, round?: number): Promise<string>
  protected abstract show(device: SyncDevice): Promise<unknown>
  /** Fills `faults`. */
  protected abstract judge(shown: readonly unknown[]): Promise<void>

  /** Ends after the first step with a fault. At the end the cloud is well again, and both sync until they show the same. */
  async take(steps: number): Promise<WalkOutcome> {
    const { cloud, devices, faults, story } = this
    await this.begin?.()
    for (let step = 0; step < steps && !faults.length; step++) await this.step()
    cloud.control.clearFaults()
    let [shown, isSettled]: [unknown[], boolean] = [[], false]
    for (let round = 0; round < ROUNDS && !isSettled; round++) {
      const results: string[] = []
      for (const device of devices) results.push(await this.sync(device, round))
      shown = await Promise.all(devices.map((device) => this.show(device)))
      isSettled =
        round > 0 && results.every((one) => one === 'ok') && JSON.stringify(shown[0]) === JSON.stringify(shown[1])
      story.push(`round ${round}: ${results.join(', ')}`)
    }
    if (!faults.length) await this.judge(shown)
    if (faults.length || !isSettled) {
      const logs = await Promise.all(devices.map((device) => device.core.readLog('note')))
      story.push('-- log A', logs[0] ?? '', '-- log B', logs[1] ?? '', '-- cloud')
      for (const { time, path, code, fields } of cloud.control.requests())
        story.push(`${time - this.start} ${path} ${code} ${JSON.stringify(fields)}`)
    }
    return { shown, isSettled, faults, story }
  }

  protected has = (option: WalkOption): boolean => this.options.includes(option)

  protected tell(device: SyncDevice, what: string): void {
    this.story.push(`${Date.now() - this.start} ${this.nameOf(device)} ${what}`)
  }

  protected nameOf = (device: SyncDevice): string => 'AB'[this.devices.indexOf(device)] ?? ''

  protected otherThan(device: SyncDevice): SyncDevice {
    return this.devices.find((one) => one !== device) ?? device
  }

  protected failAt(paths: readonly string[]): string {
    const fault = { ...this.random.pick(FAULTS), path: this.random.pick(paths), count: 1 + this.random.below(2) }
    this.cloud.control.fault(fault)
    return JSON.stringify(fault)
  }
}

/** Each name as often as its number says. */
export const inShares = <T extends string>(numbers: Readonly<Record<T, number>>): T[] =>
  (Object.keys(numbers) as T[]).flatMap((name) => Array.from({ length: numbers[name] }, () => name))

export const inOrder = (rows: readonly unknown[][]): string[] => rows.map((row) => JSON.stringify(row)).toSorted()

/** A sync in the background may have brought another text, or the deletion of a note or event, since it was read. */
export function ifTooLate(error: unknown): false {
  if (/(?:笔记|日程)不存在|笔记内容冲突/.test(String(error))) return false
  throw error
}
