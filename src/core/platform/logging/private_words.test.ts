/** Somebody writes, plans, shelves and syncs; what he has written stands in no log. */
import { readFile, readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { startCloud } from '../../../../dev/cloud/cloud.ts'
import { SyncDevice } from '../../testing/sync_device.ts'

test('no log has a word of the user', async () => {
  const cloud = await startCloud()
  onTestFinished(() => cloud.close())
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  await cloud.control.seedSample({ userId })
  const device = await SyncDevice.open(cloud, userId)
  onTestFinished(() => device.close())
  const syncAll = async () => {
    for (const event of ['notes', 'schedule', 'things', 'book'] as const) await device.sync({ event })
  }
  await syncAll()

  const word = 'zebra'
  const { tempId: dirId } = await device.ask('/dir/create', { dirName: word, pid: '0' })
  await device.ask('/dir/rename', { dirId, newName: `${word} 斑马` })
  await device.ask('/tag/create', { tagName: word })
  const { noteId } = await device.ask('/note/createNote', { noteName: word, dirId })
  await device.write(noteId, `<p>${word}</p>`)
  const list = await device.ask('/things/createDir', { dirName: word })
  await device.ask('/things/add', { title: word, localId: list.localId })
  const [startTime, endTime] = [Date.now(), Date.now() + 3_600_000]
  const times = { startTime, endTime, dayTime: startTime }
  await device.ask('/schedule/createSchedule', { title: word, remark: word, address: word, ...times })
  await device.ask('/book/createDir', { name: word, sourceFrom: 1, parentFolderLocalId: '0' })
  const path = join(device.core.folders.appData, `${word} 斑马.epub`)
  await device.core.call('/book/add', { name: word, path, localPath: path })
  device.core.send('export_copy', { filepath: path, savepath: path })
  await device.core.requestUnsigned(`/open-model-note/search?keyword=${word}`)
  await syncAll()
  await device.ask('/dir/delete', { dirId })

  const folder = join(device.core.folders.cacheRoot, 'log')
  const logs = await Promise.all((await readdir(folder)).map((name) => readFile(join(folder, name), 'utf8')))
  const words = [word, '斑马', ...(await device.notes()).map(({ noteName }) => noteName)]
  const lines = logs.join('\n').split('\n')
  expect(lines.length).toBeGreaterThan(100)
  expect(lines.filter((line) => words.some((one) => one && line.includes(one)))).toEqual([])
})
