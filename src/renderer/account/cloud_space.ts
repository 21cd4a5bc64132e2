import { textOrNumberOf } from '../../base/read_values.ts'
interface CloudSpace {
  /** Used of all, in the words of the cloud. */
  readonly text: string
  /** 0 to 100 and beyond. */
  readonly percentage: number
  readonly notice: '' | '空间将满' | '空间已满'
}

const GIGABYTE = 1024 ** 3

/** The account's space for documents. Missing figures stay empty. */
export function cloudSpace(used: Record<string, unknown>, whole: Record<string, unknown>): CloudSpace {
  const { total } = used
  const { storageVolume } = whole
  const isUnknown = total === undefined && storageVolume === undefined
  const ratio = Number(used['totalVal'] ?? 0) / (Number(storageVolume ?? Number.NaN) * GIGABYTE) || 0
  return {
    text: isUnknown ? '/' : `${textOrNumberOf(total)}/${textOrNumberOf(storageVolume)}GB`,
    percentage: ratio * 100,
    notice: ratio >= 1 ? '空间已满' : ratio > 0.8 ? '空间将满' : '',
  }
}
