/** Measures the first upload of new notes at 20 ms a cloud answer: `npx node dev/bench/first_upload.ts [NOTES]`. */
import { limitConcurrency } from '../../src/base/async.ts'
import { SyncDevice } from '../../src/core/testing/sync_device.ts'
import { startCloud } from '../cloud/cloud.ts'
import { GoalTable } from './goal_table.ts'

const notes = Number(process.argv[2] ?? 1000)
const table = new GoalTable()
const cloud = await startCloud()
const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
const device = await SyncDevice.open(cloud, userId)
try {
  // Gets the sync of the empty account out of the way, so that the timed one is about the new
  // notes.
  await device.sync()
  const places = Array.from({ length: notes }, (_, place) => place)
  // Twenty at a time, and before the delay and the timer are set: creating the notes isn't
  // measured.
  await limitConcurrency(places, 20, (place) => device.create(`<p>第 ${place} 条</p>`, `第 ${place} 条`))
  cloud.control.fault({ path: '', delay: 20, count: Infinity })
  await table.calibrate()
  const start = performance.now()
  const { lastSyncError } = await device.sync()
  // A failed sync must not leave a rate in the table, as it may have sent only some notes.
  if (lastSyncError) throw new Error(lastSyncError)
  table.add('new notes to the cloud, 20 ms an answer', notes / ((performance.now() - start) / 1000), 50, 'notes/s')
  table.print()
} finally {
  await device.close()
  await cloud.close()
}
