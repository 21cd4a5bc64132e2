import { isRecord } from '../../../base/is_record.ts'
import { LOG_ERR } from '../logging/core_log.ts'
import type { CloudAnswer, CloudResponse } from './cloud_answer.ts'

/**
 * For answers that list records: what is no record, or has none of the `idFields`, is left out. It would cost all the
 * others, or be stored anew with each run.
 */
export async function onlyRecords<T>(
  answering: Promise<CloudResponse<T>>,
  ...idFields: readonly [string, ...string[]]
): Promise<CloudResponse<T>> {
  const response = await answering
  const { data } = response.data
  const list: unknown = Array.isArray(data) ? data : (data as { list?: unknown } | null | undefined)?.list
  if (!Array.isArray(list)) return { ...response, data: withoutSuccess(response.data) }
  const records = list.filter((entry) => hasId(entry, ...idFields))
  if (records.length === list.length) return response
  LOG_ERR('[cloud] a list holds what is no record with an id', { listed: list.length, records: records.length })
  const cleaned = (Array.isArray(data) ? records : { ...data, list: records }) as T
  return { ...response, data: { ...response.data, data: cleaned, hasGaps: true } }
}

export const hasId = (entry: unknown, ...idFields: readonly string[]): boolean =>
  isRecord(entry) && idFields.some((field) => (entry[field] ?? '') !== '')

/** As `onlyRecords`, for what has changed since a time: the list has to say up to which time it is whole. */
export async function onlyChangedRecords<T>(...args: Parameters<typeof onlyRecords<T>>): Promise<CloudResponse<T>> {
  const response = await onlyRecords(...args)
  return response.data.sysTime ? response : { ...response, data: withoutSuccess(response.data) }
}

/** For answers that give one record. */
export async function onlyRecord<T>(
  answering: Promise<CloudResponse<T>>,
  ...fields: readonly [string, ...string[]]
): Promise<CloudResponse<T>> {
  const response = await answering
  return { ...response, data: withRecord(response.data, ...fields) }
}

export const withRecord = <T>(answer: CloudAnswer<T>, ...fields: readonly [string, ...string[]]): CloudAnswer<T> =>
  hasId(answer.data, ...fields) ? answer : withoutSuccess(answer)

/**
 * A good code without its data says nothing. Whoever took it for an empty list would send over what the cloud has, or
 * for a success keep what it has not stored.
 */
function withoutSuccess<T>(answer: CloudAnswer<T>): CloudAnswer<T> {
  const { code, ...others } = answer
  return code === 200 ? others : answer
}
