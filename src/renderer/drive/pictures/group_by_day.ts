import { filterDate } from '../../../base/utils/time_utils.ts'
import type { CloudFile } from '../cloud_apis.ts'

interface PictureGroup {
  readonly updateDate: string
  readonly list: readonly CloudFile[]
}

/** In the order of the list; pictures of one day stay together even where the list parts them. */
export function groupByDay(pictures: readonly CloudFile[]): PictureGroup[] {
  return [...Map.groupBy(pictures, ({ updateDate }) => updateDate).values()].map((list) => ({
    updateDate: filterDate(list[0]?.updateTime ?? 0),
    list,
  }))
}
