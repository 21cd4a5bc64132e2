import { appEvent } from '../../../base/event/app_event.ts'
import type { IconName } from '../../icons/ai_svg.ts'
import {
  noteListState,
  setDrag,
  updateListShow,
  updateListSortOrder,
  updateListSortType,
} from '../state/list_values.ts'

export interface ListSetting {
  readonly label: string
  readonly field: 'type' | 'order' | 'show'
  readonly value: number
  readonly icon: IconName
}

/** The sort and view menu. */
export const LIST_SETTINGS: readonly { readonly title: string; readonly settings: readonly ListSetting[] }[] = [
  {
    title: '排序方式',
    settings: [
      { label: '按创建时间', field: 'type', value: 1, icon: 'SVG_sortCreate' },
      { label: '按修改时间', field: 'type', value: 2, icon: 'SVG_sortUpdate' },
      { label: '由近到远', field: 'order', value: 1, icon: 'SVG_sortDesc' },
      { label: '由远到近', field: 'order', value: 0, icon: 'SVG_sortAsc' },
    ],
  },
  {
    title: '排列样式',
    settings: [
      { label: '列表视图', field: 'show', value: 1, icon: 'SVG_sortList' },
      { label: '网格视图', field: 'show', value: 0, icon: 'SVG_sortCard' },
    ],
  },
]

export const isCurrentSetting = ({ field, value }: ListSetting): boolean =>
  noteListState.noteListFilter[field] === value

export function chooseListSetting({ field, value }: ListSetting): void {
  switch (field) {
    case 'type':
      return updateListSortType(value)
    case 'order':
      return updateListSortOrder(value)
    case 'show':
      // the open note is closed first
      appEvent.emit('goBackNote')
      updateListShow(value)
      setDrag()
  }
}
