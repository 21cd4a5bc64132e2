import { ThingsController as Things } from '../controllers/things_controller.ts'
import { ThingsDirController as Folders } from '../controllers/things_dir_controller.ts'
import { coreRouter } from './core_router.ts'

export const things_router = coreRouter('/things', {
  '/list': Things.list,
  '/listAll': Things.listAll,
  '/todayList': Things.todayList,
  '/add': Things.add,
  '/update': Things.update,
  '/updateThings': Things.updateThings,
  '/batchUpdateThings': Things.batchUpdateThings,
  '/setIsTop': Things.setIsTop,
  '/setIsDel': Things.setIsDel,
  '/setIsDone': Things.setIsDone,
  '/moveFolder': Things.moveFolder,
  '/getNeedRemindThing': Things.getNeedRemindThing,
  '/getThingAllByRange': Things.getThingAllByRange,
  '/getDayAll': Things.getDayAll,
  '/getTheDayAll': Things.getTheDayAll,
  '/getDirListAll': Folders.getDirListAll,
  '/getDirList': Folders.getDirList,
  '/getDirListV2': Folders.getDirListV2,
  '/createDir': Folders.createDir,
  '/renameDir': Folders.renameDir,
  '/deleteDir': Folders.deleteDir,
  '/getDir': Folders.getDir,
})
