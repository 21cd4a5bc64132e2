/**
 * The file station with 5,000 items: the first click on its tab, ten seconds after a start, until the newest item is shown. Then a
 * view of 9,999 pictures of the drive: how many thumbnails it loads.
 *
 *   npx node dev/bench/file_station.ts
 */
import { signIn } from '../../src/main/testing/sign_in.ts'
import { until } from '../drive/driver.ts'
import { START_MS } from '../time_limits.ts'
import { GoalTable } from './goal_table.ts'
import { openBench } from './open_bench.ts'

const ITEMS = 5000
const PICTURES = 9999

/**
 * `press` returns undefined when there is no such button, so `until(() => press(...))` tries once
 * a frame until the button exists, and then stops after one press. It sends mousedown as well as
 * click, for tabs that may listen to either.
 */
const HELPERS = `
  const frame = () => new Promise(requestAnimationFrame)
  const all = (selector) => [...document.querySelectorAll(selector)]
  const press = (selector, name) => {
    const button = all(selector).find((one) => one.textContent.includes(name))
    for (const type of ['mousedown', 'click']) button?.dispatchEvent(new MouseEvent(type, { bubbles: true, detail: 1 }))
    return button
  }
  const until = async (isSo) => { while (!isSo()) await frame() }`

/**
 * The ten seconds lie before `start` and aren't measured. The time ends one frame after the text
 * of item 4999, the last one made, is in the station.
 */
const OPEN_STATION = `(async () => {${HELPERS}
  await until(() => press('.m-sidebar_content button', '文档空间'))
  await until(() => all('.header-tabs [role=tab]').length)
  await new Promise((done) => setTimeout(done, 10_000))
  const start = performance.now()
  press('.header-tabs [role=tab]', '文件驿站')
  await until(() => document.querySelector('.station')?.textContent.includes('item ${ITEMS - 1}.pdf'))
  await frame()
  return performance.now() - start
})()`

/**
 * The pictures are counted one frame after the first is there, so the number shows how many the
 * view puts in at once out of all that are listed.
 */
const OPEN_PICTURES = `(async () => {${HELPERS}
  press('.header-tabs [role=tab]', '云盘')
  await until(() => press('.cloud-drive .side-list button', '图片'))
  const start = performance.now()
  await until(() => all('.picture-grid img').length)
  await frame()
  return [performance.now() - start, all('.picture-grid img').length]
})()`

const { cloud, program, userId } = await openBench()
const table = new GoalTable()
try {
  // Written straight into the cloud's store before the program starts. Every item takes its own
  // stamp, which serves as both its creation and its update time.
  const items = cloud.store.table<object>('filePort')
  for (let i = 0; i < ITEMS; i++) {
    const createTime = cloud.store.stamp()
    const paramsJSON = { objectName: `${i}.pdf`, docType: 'pdf' }
    const item = { fileId: `f${i}`, name: `item ${i}.pdf`, size: 1000, source: 1, serviceIdentifier: 'oss' }
    items.set(userId, `f${i}`, { ...item, paramsJSON, createTime, updateTime: createTime, expireTime: 0 })
  }
  // Only the entries are made here; no image data is stored with them.
  for (let i = 0; i < PICTURES; i++)
    cloud.drive.addFile(userId, {
      fileName: `${i}.jpg`,
      fileSize: 9,
      url: `image/${i}.jpg`,
      thumbnail: `image/t${i}.jpg`,
    })
  program.start()
  await signIn(program, cloud, userId)
  // Printed without a goal, because this opening still has to fetch the list. The row in the table
  // comes from the second start.
  console.log(
    `the first opening, with the cloud's list: ${Number(await program.evaluate('main', OPEN_STATION)).toFixed(0)} ms`,
  )
  // The old process must be gone before the new one starts, or two would work on the same folders.
  program.stop()
  await program.exited()
  program.start()
  // There is no second sign-in: the session of the first run is expected to bring up the main
  // window by itself.
  await until(START_MS, 'no main window', async () => (await program.windows()).includes('main') || undefined)
  await table.calibrate()
  table.add(`open its ${ITEMS} items`, Number(await program.evaluate('main', OPEN_STATION)), 300)
  const [ms = 0, count = 0] = (await program.evaluate('main', OPEN_PICTURES)) as number[]
  console.log(`${PICTURES} pictures are listed in ${ms.toFixed(0)} ms, and ${count} thumbnails loaded`)
} finally {
  await program.remove()
  await cloud.close()
}
table.print()
