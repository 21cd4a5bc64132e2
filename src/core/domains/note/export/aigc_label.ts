/** The machine-readable notice in documents that hold what the assistant wrote. */
import { createHash } from 'node:crypto'
import { fieldsOf } from '../../../../base/is_record.ts'
import { AIGC_CONTENT_PRODUCER, AIGC_REGION } from '../../../../base/settings.ts'
import { AI_TAB } from './record_modules.ts'

/** The order of the fields belongs to the format. */
export interface AigcLabel {
  readonly AIGC: {
    readonly Label: '1'
    readonly ContentProducer: string
    readonly ProduceID: string
    readonly ReservedCode1: ''
    readonly ContentPropagator: string
    readonly PropagateID: string
    readonly ReservedCode2: ''
  }
}

export const shouldMarkRecordExportAsAigc = (modules: readonly unknown[]): boolean =>
  modules.some((module) =>
    String((module ?? '') as string)
      .trim()
      .startsWith(AI_TAB),
  )

/** The same for the same stored note, whatever of it is exported. `content` is the stored field of that name. */
export function buildAigcProduceId(noteType: string, content: unknown): string {
  const note = fieldsOf(content)
  const info = fieldsOf(note['noteInfo'])
  const { aiMapData } = fieldsOf(note['summaryContent'])
  const source = {
    noteType,
    region: AIGC_REGION,
    noteId: 'noteId' in note ? note['noteId'] : 'id' in info ? info['id'] : note['reqId'] || note['createTime'],
    createTime: note['createTime'],
    updateTime: note['updateTime'],
    reqId: note['reqId'],
    modules: [fieldsOf(note['commonParams'])['modules'], note['modules']].find(Array.isArray) ?? [],
    aiMapData: Array.isArray(aiMapData) ? aiMapData.map(producedTab) : [],
  }
  const digest = createHash('sha256').update(JSON.stringify(source)).digest('hex')
  return `AIGC-${digest.toUpperCase().slice(0, 32)}`
}

function producedTab(stored: unknown): object {
  const tab = fieldsOf(stored)
  return {
    tabId: tab['tabId'],
    title: tab['title'],
    contentText: tab['contentText'] ?? tab['content'],
    sid: tab['sid'],
    promptId: tab['promptId'],
    sysFlag: tab['sysFlag'],
  }
}

export function buildAigcMetadata(noteType: string, content: unknown): AigcLabel {
  const id = buildAigcProduceId(noteType, content)
  return {
    AIGC: {
      Label: '1',
      ContentProducer: AIGC_CONTENT_PRODUCER,
      ProduceID: id,
      ReservedCode1: '',
      ContentPropagator: AIGC_CONTENT_PRODUCER,
      PropagateID: id,
      ReservedCode2: '',
    },
  }
}

export const buildAigcCustomProperties = (noteType: string, content: unknown): { name: string; value: string }[] => [
  { name: 'AIGC', value: JSON.stringify(buildAigcMetadata(noteType, content)) },
]
