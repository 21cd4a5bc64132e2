import rendererConfig from '../../../base/config.ts'

export const TRANSFER_MODES = [
  { text: '正在上传', mode: 0, class: 'icon-editBar-upload' },
  { text: '正在下载', mode: 1, class: 'icon-editBar-download' },
  { text: '传输完成', mode: 2, class: 'icon-editBar-done' },
] as const

interface FeedbackChoice {
  readonly value: string
  readonly label: string
}

export const FEEDBACK_MODULES = choices(
  '全局搜索',
  '写作笔记',
  '记录笔记',
  '文字笔记',
  '日历',
  '任务',
  '关注星',
  '文件驿站',
  '墨笺云盘',
  '链接收藏',
  '同步',
  '升级更新',
  '其他',
)

export const FEEDBACK_TYPES = choices('产品吐槽', '产品建议', '产品故障', '软件无响应')

const links = rendererConfig.AI_CONFIG

export const PRIVACY_CONFIG = [
  { title: '用户服务协议', linkUrl: links.USER_AGREEMENT_URL },
  { title: '隐私政策', linkUrl: links.POLICY_AGREEMENT_URL },
  { title: '免责声明', linkUrl: links.DISLAIMER_AGREEMENT_URL },
] as const

function choices(...labels: readonly string[]): readonly FeedbackChoice[] {
  return labels.map((label) => ({ value: label, label }))
}
