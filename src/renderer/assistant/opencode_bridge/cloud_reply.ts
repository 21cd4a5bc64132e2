/** What the assistant's pages read from answers of the cloud. */
import { fieldsOf } from '../../../base/is_record.ts'
import { firstText } from '../history_store/loose_values.ts'

/** The answer's `data`. Fails with the cloud's words or the given ones, unless the code says success. */
export function requireCloudData(reply: { readonly data: unknown }, failure: string): unknown {
  const { code, message, msg, data } = fieldsOf(reply.data)
  if (code !== 200) throw new Error(firstText(message, msg).slice(0, 300) || failure)
  return data
}

/** Undefined for an answer without a list: it must not pass for "there are none". */
export function findCloudList(data: unknown): readonly unknown[] | undefined {
  const { list, models, items, records, data: inner } = fieldsOf(data)
  return [data, list, models, items, records, inner].find((one) => Array.isArray(one))
}
