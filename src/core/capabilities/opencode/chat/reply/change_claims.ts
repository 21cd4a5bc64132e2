/** Whether an answer tells the user that his notes, events or to-dos have been changed as he has asked. */
import { trimText } from '../../common/text_utils.ts'

const CHANGE = '删|移[到入动至]|挪|放[到进回]|归[到入]|改名|命名|新建|创建|保存|存[到入进]|勾|标[记为]'
const REQUEST = new RegExp(CHANGE)
/** A letter or a summary may say such things of the user's own work. */
const WRITING = /写|邮件|短信|文案|回复|翻译|润色|总结/
const THING = /笔记|文件夹|回收站|日程|会议|提醒|待办|任务|事项|清单/
const CLAIM = new RegExp(`(?:已|成功).{0,30}(?:${CHANGE})`)
/** A condition, a denial or what the user has done himself claims nothing. */
const NO_CLAIM = /[您你]已|没有?|未|无法|不能|如果|可以|是否|失败/

export function claimsRequestedChange(userMessage: string, reply: string): boolean {
  const [asked, said] = [trimText(userMessage, 4000), trimText(reply, 4000)]
  if (!REQUEST.test(asked) || WRITING.test(asked) || !THING.test(`${asked}\n${said}`)) return false
  return said.split(/[，。；！？\n,;!?]/).some((clause) => CLAIM.test(clause) && !NO_CLAIM.test(clause))
}
