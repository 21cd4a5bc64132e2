export const ABILITIES = [
  { mark: '📄', title: '读取笔记、日程内容', text: '读取笔记、日程列表与正文内容' },
  { mark: '✍️', title: '写入笔记、日程', text: '新建笔记或追加内容' },
  { mark: '🔎', title: '检索笔记、日程', text: '搜索笔记标题或正文内容' },
] as const

export const SCENES = [
  {
    group: '文档与项目协作',
    examples: [
      { title: '周报撰写', text: '结合本周的笔记与日程安排，以及下周的日程安排，生成周报，发送到微信' },
      { title: '项目跟进', text: '梳理“XX项目”所有相关笔记，输出当前进展和关键风险' },
      { title: '文稿创作', text: '结合笔记和本地材料，撰写文稿' },
    ],
  },
  {
    group: '会议与笔记管理',
    examples: [
      { title: '发言总结', text: '梳理笔记中指定主题的发言，按照时间线汇总' },
      { title: '笔记整理', text: '帮我整理今天所有笔记，自动分类、重命名，并生成摘要' },
      { title: '待办项提取', text: '提取今天会议中的待办事项、负责人和截止时间' },
    ],
  },
] as const
