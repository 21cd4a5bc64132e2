import { syncTimeService } from '../note/service/sync_time_service.ts'
import { ThingsDao } from './repo/things_dao.ts'
import { ThingsDirDao } from './repo/things_dir_dao.ts'

/** Comes after the note stores, which keep the sync times. A store that starts over is filled by the cloud again. */
export async function openThingsStores(): Promise<void> {
  const [hasThings, hasFolders] = await Promise.all([ThingsDao.getInstance().open(), ThingsDirDao.getInstance().open()])
  if ((!hasThings || !hasFolders) && syncTimeService.getThingsSyncTime()) await syncTimeService.setThingsSyncTime(0)
}
