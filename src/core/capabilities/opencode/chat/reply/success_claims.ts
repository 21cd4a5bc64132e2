/**
 * Whether an answer may be read as saying that something was done. Words cannot tell, so no answer is changed for it:
 * below one that claims something, the user reads what the tools have really changed.
 */
import { trimText } from '../../common/text_utils.ts'

const DONE = '(?:已|成功|完成|安排好|创建好|新增好|修改好|更新好)'
const ITEM = '(?:日程|会议|提醒|待办|任务|事项)'
const SCHEDULE_CLAIM = new RegExp(`${DONE}.{0,18}${ITEM}|${ITEM}.{0,18}${DONE}|strivo://schedule/`, 'i')

const FILE = /文件|文档|word|doc|pdf|excel|xlsx|ppt|图片|附件/i
const MAKE = '(?:生成|创建|导出|保存|制作)'
const MADE = new RegExp(`(?:已|成功|为您).{0,16}${MAKE}|${MAKE}.{0,16}(?:完成|好了|成功|完毕)`)

export const hasScheduleSuccessClaim = (reply: string): boolean => SCHEDULE_CLAIM.test(trimText(reply, 4000))

export function hasFinalReplyFileSuccessClaim(reply: string): boolean {
  const text = trimText(reply, 4000).replace(/\s+/g, ' ')
  return FILE.test(text) && MADE.test(text)
}
