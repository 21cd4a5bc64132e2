import { saveAutomationTask } from '../ai/automation_tasks.ts'
import type { Chats } from '../ai/chats.ts'
import type { Store } from '../server/store.ts'

const HOUR = 3_600_000

const SAMPLE_CHATS = [
  [
    '“廊桥”和“风雨桥”有什么不同',
    '两个名字指的都是**桥上有屋**的桥，区别主要在地域和结构。\n\n| 叫法 | 常见于 | 结构 |\n| --- | --- | --- |\n| 廊桥 | 浙南、闽北 | 多为木拱，一跨过溪 |\n| 风雨桥 | 湘黔桂侗乡 | 多为伸臂木梁，墩上起亭 |\n\n写浙南的几座桥，用“廊桥”更贴切。',
  ],
  [
    '第一章开头的三种写法',
    '1. **从雨写起**：雨落在桥屋的瓦上，过路的人都停了下来。\n2. **从人写起**：守桥的阿公每天第一件事，是扫一遍桥面。\n3. **从木头写起**：这座桥没有用一根钉子。\n\n第二种最容易接上后面的采访。',
  ],
  [
    '旧照片怎么编号',
    '建议用“地点-年份-序号”，例如 `济川桥-1982-003`。\n\n- 年份不明的写 `0000`\n- 背面有字的，正反面各扫一张',
  ],
] as const

/** The last one is unread. */
export function seedSampleChats(chats: Chats, userId: string, now: number): void {
  for (const [place, [question, answer]] of SAMPLE_CHATS.entries()) {
    const time = now - (place + 1) * 20 * HOUR
    const uid = `sample-${place}`
    const messages = [
      { role: 'user', content: question, uid, sid: `${uid}-q`, createTime: time - 9000 },
      { role: 'assistant', content: answer, uid, sid: `${uid}-a`, createTime: time },
    ]
    chats.write({ userId, messages, time, readFlag: Number(place < SAMPLE_CHATS.length - 1) })
  }
}

const DAILY = { triggerType: '1', scheduleType: '1', isEnabled: '1', sendApp: '1' }
const WEEKLY = { ...DAILY, scheduleType: '2' }

export function seedSampleTasks(store: Store, userId: string): void {
  const tasks = [
    {
      ...DAILY,
      taskName: '早上的提要',
      executionContent: '总结昨天新增的笔记，列出今天的日程和到期的待办',
      executeTime: '08:30',
    },
    {
      ...WEEKLY,
      taskName: '周五写周报',
      executionContent: '把本周「廊桥」和「审稿」里的笔记汇成周报，没做完的事单列一节',
      executeTime: '17:00',
      weekDays: '5',
      sendApp: '',
    },
    {
      ...WEEKLY,
      taskName: '同类新书',
      executionContent: '找最近出版的乡土建筑类新书，各写两句',
      executeTime: '09:00',
      weekDays: '1,4',
    },
    {
      ...DAILY,
      taskName: '睡前读一段',
      executionContent: '从《考工记》里挑一段，译成白话',
      executeTime: '22:00',
      isEnabled: '0',
    },
  ]
  for (const task of tasks) saveAutomationTask(store, userId, task)
}
