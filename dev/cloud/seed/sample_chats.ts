/*
 * Writes sample conversations and automation tasks into an account. The chats are fixed pairs of
 * question and answer; `seedSampleChats` turns names in braces into links to notes of the account,
 * fills in a time and attaches notes to the first question. It therefore has to run after the
 * notes are created, while `seedSampleTasks` needs no notes and can run earlier.
 */
import { saveAutomationTask } from '../ai/automation_tasks.ts'
import type { CloudParts } from '../cloud.ts'
import type { Store } from '../server/store.ts'
import { inDaytime } from './daytime.ts'

const HOUR = 3_600_000

/** `{名称}` stands for a link to the note of that name. */
const JOURNEY = `三天能走完**四座桥**。先后按山路的远近排，{老木匠谈木拱}里没问完的事放在第二天。

| 日子 | 桥 | 见谁 | 要带回来的 |
| --- | --- | --- | --- |
| 第一天 | 济川桥 | 守桥的阿公 | 雨天的桥屋，第一章的开头 |
| 第二天 | 步月桥、双溪桥 | 老木匠 | 编木的次序，两组拱骨的实测 |
| 第三天 | 听雨桥 | 村小的陈老师 | 历次修桥的捐款碑 |

{进山三天的安排}里只写了集合的时间，行程我另写成一篇，出发前可以再改。

@@@{"noteName":"进山三日采访行程","createTime":TIME,"type":"writer"}
# 进山三日采访行程

## 第一天 · 济川桥
- 上午到桥头，先等雨，再拍桥屋
- 下午和守桥的阿公走一遍桥面，问他扫桥从哪一头扫起

## 第二天 · 步月桥、双溪桥
- 请老木匠当面编一组拱骨，量两组尺寸
- 补问录音里断掉的那句：为什么不用钉子

## 第三天 · 听雨桥
- 抄捐款碑，请陈老师认碑上的人名
@@@`

/** The first one is about notes of the account. */
const SAMPLE_CHATS = [
  ['把进山三天排成采访行程', JOURNEY],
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
  [
    '给摄影师回一封短信',
    '> 林老师好：\n>\n> 十六号早上七点，在县城汽车站碰头，车我来约。预报三天里有两天雨，桥屋正好要雨天的样子，请带上防水的罩子。\n>\n> 南枝\n\n如果想让他先看样片，可以附上「桥屋的样子」里的两张草图。',
  ],
  [
    '书名的十个备选',
    '1. 桥上有屋\n2. 过桥的人\n3. 一桥一村\n4. 雨落桥屋\n5. 守桥记\n6. 木头过河\n7. 山里的桥\n8. 桥不怕老\n9. 廊桥四季\n10. 没有一根钉子\n\n**桥不怕老**是老木匠的原话，念着顺，也不像导览。',
  ],
] as const

/** One in the middle is unread. */
export function seedSampleChats({ chats, notes }: CloudParts, userId: string, now: number): void {
  const all = notes.list.all(userId)
  // Called by `replaceAll` with the whole match and then the name inside the braces. A name
  // without a note stays readable as quoted text instead of becoming a dead link.
  const linkTo = (_mark: string, name: string) => {
    const note = all.find(({ noteName }) => noteName === name)
    return note ? `[${name}](strivo://note/${note.noteId})` : `「${name}」`
  }
  // Notes attached to the first question; a name that isn't found is left out.
  const material = all.filter(({ noteName }) => ['廊桥选题会纪要', '老木匠谈木拱'].includes(String(noteName)))
  const attachments = material.map(({ noteId: id, noteName: name, type }) => ({
    type: 'note',
    id,
    noteId: id,
    name,
    path: `note://${id}`,
    noteType: String(type),
  }))
  for (const [place, [question, answer]] of SAMPLE_CHATS.entries()) {
    // The chats lie 20 hours apart, from 1 hour ago for the first to 101 hours for the sixth,
    // before `inDaytime` adjusts them.
    const time = inDaytime(now - (place * 20 + 1) * HOUR)
    const uid = `sample-${place}`
    // The pattern excludes double quotes, so the JSON object after "@@@" in `JOURNEY` is not taken
    // for a note name. `replace` with a string changes only the first `TIME`, and there is one.
    const content = answer.replaceAll(/\{([^{}"]+)\}/g, linkTo).replace('TIME', String(time))
    // The question comes nine seconds before its answer, whose time is also that of the chat.
    const asked = { role: 'user', content: question, uid, sid: `${uid}-q`, createTime: time - 9000 }
    const answered = { role: 'assistant', content, uid, sid: `${uid}-a`, createTime: time }
    const messages = [place === 0 ? { ...asked, attachments } : asked, answered]
    // The flag is 0 for the fourth chat, which is thus unread, and 1 for the others.
    chats.write({ userId, messages, time, readFlag: Number(place !== 3) })
  }
}

const DAILY = { triggerType: '1', scheduleType: '1', isEnabled: '1', sendApp: '1' }
/**
 * Differs from `DAILY` in the schedule type alone; the tasks built on it add their `weekDays`.
 */
const WEEKLY = { ...DAILY, scheduleType: '2' }

export function seedSampleTasks(store: Store, userId: string): void {
  // The shared defaults are spread first so that a task can override them, as the last one does
  // with `isEnabled` and the weekly report with `sendApp`.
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
