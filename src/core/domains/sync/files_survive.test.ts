/** Files of notes in a real core that is killed, and before a store that breaks off, refuses or says nothing. */
import { existsSync } from 'node:fs'
import { readFile, readdir, rm, truncate } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { Random } from '../../../../dev/bench/random.ts'
import { RANDOM_WALK } from '../../../../dev/time_limits.ts'
import { type RunningCloud, startCloud } from '../../../../dev/cloud/cloud.ts'
import { NOTE_TYPE } from '../../../base/constants.ts'
import type { StoredNote } from '../../../base/model/note_model.ts'
import { SyncDevice } from '../../testing/sync_device.ts'

let cloud: RunningCloud
let [device, other]: SyncDevice[] = []
let notes: readonly StoredNote[] = []

beforeEach(async () => {
  cloud = await startCloud()
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await cloud.control.seedSample({ userId })
  ;[device, other] = await Promise.all([SyncDevice.open(cloud, userId), SyncDevice.open(cloud, userId)])
  await Promise.all([device.sync(), other.sync()])
  notes = (await device.notes()).filter((note) => note.type !== NOTE_TYPE.RICH)
})
afterEach(async () => {
  await Promise.all([device?.close(), other?.close()])
  await cloud.close()
})

test('a note that arrives for the first time is not taken for one whose content was lost', () => {
  expect(device?.core.output).not.toContain('note_json_not_found')
})

test('whatever stands in a note after a crash is whole, and the next download completes it', RANDOM_WALK, async () => {
  if (!device || !other) throw new Error('no devices')
  const seed = Number(process.env['VITE_FRESH_SEED'])
  const random = new Random(seed)
  await downloadAll(other)
  for (let crash = 0; crash < 4; crash++) {
    for (const fault of [{ delay: 30 }, { cut: 'middle' }, { status: 403 }, { delay: 60 }, { cut: 'before' }] as const)
      cloud.control.fault({ path: '', count: 1 + random.below(12), ...fault })
    const downloads = downloadAll(device).catch(() => undefined)
    await delay(random.below(400))
    await device.crash()
    await downloads
    cloud.control.clearFaults()
    expect(await differences(device, other), `seed ${seed}`).toEqual([])
  }
  await downloadAll(device)
  expect(await differences(device, other, true), `seed ${seed}`).toEqual([])
})

test('the copy of a note whose pictures are still in the cloud gets them from there', async () => {
  if (!device) throw new Error('no device')
  const texts = (await device.notes()).filter(({ type }) => type === NOTE_TYPE.RICH)
  const images = async (noteId: string) => device?.ask('/note/getImages', { noteId, type: NOTE_TYPE.RICH })
  const withPicture = await Promise.all(texts.map(async ({ noteId }) => ((await images(noteId))?.length ? noteId : '')))
  const { noteId } = await device.ask('/note/copyRichNote', { noteId: withPicture.find(Boolean) ?? '' })
  await device.ask('/sync/downloadNoteAttachments', { noteId, noteType: NOTE_TYPE.RICH })
  const pictures = await images(noteId)
  expect(pictures).not.toEqual([])
  expect(await readdir(join(device.core.folders.data, noteId, 'res'))).toEqual(expect.arrayContaining(pictures ?? []))
})

test('a note whose content is damaged on the disk comes back from the cloud; the damaged files are kept', async () => {
  if (!device) throw new Error('no device')
  const { core } = device
  const note = (await device.notes()).find(({ noteName }) => noteName === '外婆的酱萝卜')
  const noteId = note?.noteId ?? ''
  const text = await device.textOf(noteId)
  await truncate(join(core.folders.data, noteId, 'note_json'), 7)
  expect((await core.call('/note/getDetail', { noteId })).code).toBe(500)
  await expect.poll(async () => (await core.call('/list/getById', { noteId })).data).toBeUndefined()
  await device.sync()
  expect(await device.textOf(noteId)).toBe(text)
  expect((await readdir(core.folders.data)).join()).toContain(`${noteId}.damaged-`)
})

test('a note that hangs keeps no other from being opened', async () => {
  if (!device) throw new Error('no device')
  const [first, second] = ['周三编前会', '封面纸样对比'].map((name) => notes.find((note) => note.noteName === name))
  if (!first || !second) throw new Error('no such notes')
  await downloadAll(device)
  for (const { noteId } of [first, second]) {
    await rm(join(device.core.folders.data, noteId, 'res'), { recursive: true })
    await device.ask('/sync/markNoteResErr', { noteId })
  }
  cloud.control.fault({ path: 'getDownloadUrl', silent: true, count: 3 })
  cloud.control.clearRequests()
  device.core.events.length = 0
  device.core.send('download_note', { noteType: first.type ?? '', id: first.noteId })
  await expect.poll(() => cloud.control.requests({ path: 'getDownloadUrl' }).length).toBeGreaterThanOrEqual(3)
  cloud.control.clearFaults()
  device.core.send('download_note', { noteType: second.type ?? '', id: second.noteId })
  expect(await device.core.waitFor('note_downloaded')).toEqual({ noteId: second.noteId })
})

const downloadAll = (computer: SyncDevice) =>
  Promise.all(
    notes.map(({ noteId, type = '' }) => computer.ask('/sync/downloadNoteAttachments', { noteId, noteType: type })),
  )

const UNFINISHED = /\.(?:down|raw|tmp)$|^part_/

/** Files of the one computer that are not as on the other; `isAll` counts those that are missing too. */
async function differences(computer: SyncDevice, reference: SyncDevice, isAll = false): Promise<string[]> {
  const found: string[] = []
  for (const { noteId } of notes) {
    const [here, there] = [computer, reference].map((one) => join(one.core.folders.data, noteId, 'res'))
    if (!here || !there || (!existsSync(here) && !isAll)) continue
    const names = (await readdir(isAll ? there : here)).filter((name) => !UNFINISHED.test(name))
    for (const name of names) {
      const [mine, other] = await Promise.all(
        [here, there].map((folder) => readFile(join(folder, name)).catch(() => undefined)),
      )
      if (!mine || !other || !(mine.equals(other) || (!isAll && hasSameWords(mine, other)))) found.push(name)
    }
  }
  return found
}

/** Recognised words may lack their paragraphs until the note is complete. */
function hasSameWords(...files: readonly Buffer[]): boolean {
  try {
    const [mine, other] = files.map((file) => (JSON.parse(file.toString('utf8')) as { words: string[] }).words)
    return mine?.join('').replace(/\s/g, '') === other?.join('').replace(/\s/g, '')
  } catch {
    return false
  }
}
