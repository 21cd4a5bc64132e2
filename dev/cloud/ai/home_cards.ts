/*
 * Serves a fixed list of suggestion cards, numbered by their place in it. The texts go out with
 * their %name% and $ARGUMENTS placeholders unfilled, so whoever receives them has to put in the
 * values.
 */
import type { Routes } from '../server/call.ts'

/**
 * Keeps the three texts of a recommendation in one order: its identifier, what the card shows, and
 * the question that goes with it.
 */
const rule = (identifier: string, cardText: string, questionText: string) => ({ identifier, cardText, questionText })

/**
 * The order is part of the answer: the first card gets id 1 and sort 0, the fourth id 4 and sort
 * 3. A card inserted in the middle therefore shifts the ids of those after it. Each card is spread
 * last, so an id or sort of its own would win over its place.
 */
const CARDS = [
  {
    configId: 'weekly_report',
    title: '周报总结',
    configContent: '把一周的笔记和日程汇成周报',
    prompt: '总结最近的笔记，写一份周报',
    recommendList: [
      rule(
        'WR_NOTE_01',
        '本周记了 %week_note_count% 篇笔记，汇成一份周报',
        '总结本周的 %week_note_count% 篇笔记，写一份周报',
      ),
      rule(
        'WR_RECENT_REVIEW_01',
        '近七天有 %recent_7d_note_count% 篇笔记，回头看一看',
        '总结最近的笔记，说说进展和没做完的事',
      ),
      rule('WR_FALLBACK_01', '说说这一周，我来写成周报', '帮我写一份本周的周报'),
    ],
  },
  {
    configId: 'note_sort',
    title: '笔记整理',
    configContent: '给散着的笔记理出头绪',
    command: 'note-sort',
    commandContent: '整理我的笔记，把同一件事的放在一起说。要求：$ARGUMENTS',
    updateTime: 1_775_000_000_000,
    prompt: '总结最近的笔记，按主题归类',
    recommendList: [
      rule(
        'NO_FOLDER_01',
        '「%folder_name%」新添了 %folder_note_count% 篇，一起理一理头绪',
        '搜索关于%folder_name%的笔记，理出头绪',
      ),
      rule('NO_UNTITLED_01', '有 %untitled_note_count% 篇笔记还没有名字', '给未命名的笔记各起一个名字'),
      rule('NO_KEYPOINT_01', '从最近的笔记里挑出要点', '总结最近的笔记，列出要点'),
    ],
  },
  {
    configId: 'speech_summary',
    title: '发言总结',
    configContent: '听完录音，记下各人的要点',
    prompt: '总结我最近一段录音的要点',
    recommendList: [
      rule(
        'VS_SINGLE_01',
        '听完《%latest_recording_note_title%》，记下要点',
        '总结录音《%latest_recording_note_title%》的要点',
      ),
    ],
  },
  {
    configId: 'schedule_plan',
    title: '日程安排',
    icon: 'calendar',
    configContent: '看看明天有什么事',
    prompt: '明天有什么安排',
    recommendList: [
      {
        ...rule('SP_WEEK_01', '本周已有 %week_schedule_count% 项日程，看看明天的', '明天有什么安排'),
        triggerCondition: '本周日程 ≥ 1',
      },
    ],
  },
]

/** The cards of the assistant's empty page. */
export const homeCardRoutes: Routes = {
  '/tavik-api/common/vidiHomeConfig/getAll': () =>
    CARDS.map((card, place) => ({ id: place + 1, sort: place, ...card })),
}
