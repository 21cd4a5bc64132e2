import type { ThingsRecord } from '../../../base/model/things_model.ts'

const TITLES = { EXP: '逾期', TOP: '置顶', NOR: '未置顶', TOD: '今天', DON: '已完成' } as const
export type GroupName = keyof typeof TITLES

interface TodoGroup {
  readonly value: GroupName
  /** Missing where the group stands alone. */
  readonly title?: string
  readonly todos: readonly ThingsRecord[]
}

/** The groups of a list, or of what is due today; `todayStart` parts overdue from due. */
export function groupTodos(todos: readonly ThingsRecord[], isToday: boolean, todayStart: number): TodoGroup[] {
  const open = todos.filter(({ doneFlag }) => !doneFlag)
  const others = open.filter(({ isTop }) => !isTop)
  const isOverdue = ({ expireTime }: ThingsRecord) => !!expireTime && expireTime < todayStart
  const top = { value: 'TOP', todos: open.filter(({ isTop }) => isTop) } as const
  const shown: TodoGroup[] = isToday
    ? [
        { value: 'EXP', todos: others.filter(isOverdue) },
        top,
        { value: 'TOD', todos: others.filter((todo) => !isOverdue(todo)) },
      ]
    : [top, { value: 'NOR', todos: others }, { value: 'DON', todos: todos.filter(({ doneFlag }) => doneFlag) }]
  const filled = shown.filter((group) => group.todos.length)
  const [first] = filled
  return filled.map((group) =>
    group === first && (group.value === 'NOR' || group.value === 'TOD')
      ? group
      : { ...group, title: TITLES[group.value] },
  )
}
