import { isRecord } from '../../../base/is_record.ts'
import type { NodeData } from './mind_map_node.ts'

/** A summary stands beside a whole branch. It is the first entry of the list `generalization` of the branch's node. */

const entriesOf = ({ generalization }: NodeData): unknown[] => (generalization ? [generalization].flat() : [])

export function generalizationText(data: NodeData): string | undefined {
  if (!data.generalization) return undefined
  const [first] = entriesOf(data)
  return isRecord(first) && typeof first.text === 'string' ? first.text : undefined
}

/** Whatever else another program keeps in the list stays. */
export function setGeneralization(data: NodeData, text: string): void {
  const [first, ...others] = entriesOf(data)
  data.generalization = [{ ...(isRecord(first) ? first : {}), text }, ...others]
}

export function removeGeneralization(data: NodeData): void {
  const others = entriesOf(data).slice(1)
  if (others.length) data.generalization = others
  else delete data.generalization
}
