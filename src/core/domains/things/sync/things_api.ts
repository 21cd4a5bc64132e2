import config from '../../../../base/config.ts'
import type { ThingsDirRecord, ThingsRecord } from '../../../../base/model/things_model.ts'
import type { CloudResponse } from '../../../platform/http/cloud_answer.ts'
import { onlyChangedRecords, onlyRecord, onlyRecords } from '../../../platform/http/only_records.ts'
import { type CloudClient, cloudClient } from '../../../platform/http/core_http_client.ts'

type Answer<T = unknown> = Promise<CloudResponse<T>>

const URL = config.THINGS
const FROM_NOTES_AND_OTHERS = -1

/** The cloud's to-dos. */
export class ThingsAPI {
  private readonly client: CloudClient

  constructor(client = cloudClient) {
    this.client = client
  }

  getAllThings(userId: string, synTime: number): Answer<ThingsRecord[]> {
    return onlyChangedRecords(
      this.client.post(URL.getAllThings, { userId, doneFlag: '', synTime, fromNote: FROM_NOTES_AND_OTHERS }),
      'id',
    )
  }

  saveThings(thing: Partial<ThingsRecord>): Answer<Partial<ThingsRecord>> {
    return onlyRecord(this.client.post(URL.saveThings, thing), 'id', 'synTime')
  }

  getThingsDirList(userId: string): Answer<ThingsDirRecord[]> {
    return onlyRecords(this.client.post(URL.getThingsDirList, { userId }), 'localId')
  }

  saveThingsDir(userId: string, folders: readonly Partial<ThingsDirRecord>[]): Answer<ThingsDirRecord[]> {
    return onlyRecords(this.client.post(URL.saveThingsDir, { userId, dirList: JSON.stringify(folders) }), 'localId')
  }

  delThings(userId: string, id: string): Answer {
    return this.client.post(URL.delThings, { userId, id })
  }

  getThingsDir(userId: string, localId: string): Answer {
    return this.client.post(URL.getThingsDir, { userId, localId })
  }

  getThings(userId: string, page: number, pageSize: number): Answer {
    return this.client.post(URL.getThings, { userId, page, pageSize })
  }

  setThingsDoneFlag(userId: string, id: string, doneFlag: number): Answer {
    return this.client.post(URL.setThingsDoneFlag, { userId, id, doneFlag })
  }

  setThingsTop(userId: string, id: string, isTop: number): Answer {
    return this.client.post(URL.setThingsTop, { userId, id, isTop })
  }
}

export const thingsAPI = new ThingsAPI()
