import { isRecord } from '../../../base/is_record.ts'
import { LOG_ERR } from '../logging/core_log.ts'
import type { CloudResponse } from './cloud_answer.ts'

/** For answers that list records: whatever else stands in the list is left out, or it would cost all the others. */
export async function onlyRecords<T>(answering: Promise<CloudResponse<T>>): Promise<CloudResponse<T>> {
  const response = await answering
  const { data } = response.data
  const list: unknown = Array.isArray(data) ? data : (data as { list?: unknown } | null | undefined)?.list
  if (!Array.isArray(list) || list.every(isRecord)) return response
  const records = list.filter(isRecord)
  LOG_ERR('[cloud] a list holds what is no record', { listed: list.length, records: records.length })
  const cleaned = (Array.isArray(data) ? records : { ...data, list: records }) as T
  return { ...response, data: { ...response.data, data: cleaned, hasGaps: true } }
}
