/** What an answer says about files: that it has made one, and which paths it hands over rather than talks about. */
import { trimText } from '../../common/text_utils.ts'
import { withoutCode } from './code_spans.ts'

const FILE_WORD = /文件|文档|word|doc|pdf|excel|xlsx|ppt|图片|附件/i
const ACTION = '(?:生成|创建|导出|保存|制作)'
const MADE = new RegExp(`(?:已|成功|为您).{0,16}${ACTION}|${ACTION}.{0,16}(?:完成|好了|成功|完毕)`)
/** Only said of a path. */
const WRITTEN =
  /(?:已|成功|为您).{0,16}(?:写[入到进好]|[存放][到在入])|\b(?:I|I['’]ve|have|been|successfully) (?:saved|created|exported|generated|written|wrote)\b/i
/** A condition, a denial or a report of what others have done claims nothing. */
const NO_CLAIM = /已于|显示|(?<!为)[您你]已|如果|如何|怎么|无法|不能|没有|未能|尚未|还未|是否|失败/
/** Nor does an instruction or an offer, unless it is none: "读完后已为您生成". */
const INSTRUCTION = /后(?!续)|可以|可在|即可|会自动|点击|选择/
const DONE = new RegExp(`(?:已|(?<!(?:可以|会自动|点击).*)(?:成功(?!后)|为您)).{0,16}${ACTION}(?!的|.{0,8}后(?!续))`)
const EXAMPLE = /例如|比如|譬如|举例|示例|假设|假如|for (?:example|instance)|e\.g\.|such as/i
const ABSENT = /不存在|找不到|(?:没有?|未能?|尚未)(?:找到|生成|创建|发现|完成)|无法|not found|not exist|no such/i
const OTHER_RESULT = /笔记|日程|待办|任务|提醒|会议|纪要/
/** Names, links and folders of the program may hold these words too. */
const NAMES = /文件夹|\[[^\]\n]*\]\(strivo:[^)\n]*\)|「[^」\n]*」|《[^》\n]*》|“[^”\n]*”/g
const QUOTED_FILE = String.raw`[「《“][^」》”\n]*\.[a-z]\w{1,3}[」》”]`
/** The name of a file that was made, not of one that was read for it. */
const NEW_FILE = new RegExp(
  String.raw`(?<=${ACTION}[了为成]{0,2}\s?)${QUOTED_FILE}(?!的)|` +
    String.raw`${QUOTED_FILE}(?=[^的]{0,6}${ACTION}(?:[好完]|成功|[到在](?!笔记)|了?(?:[，。！\s]|$)))`,
  'gi',
)
/** Of a list, a link or a quotation, between the words and the path. */
const OPENING_MARKS = /[\s>*`([（“"'-]+$/

const mayClaim = (clause: string): boolean => !NO_CLAIM.test(clause) && (!INSTRUCTION.test(clause) || DONE.test(clause))

const clausesOf = (text: string): string[] => text.split(/[，。；！？\n,;!?]/)

export function hasFinalReplyFileSuccessClaim(reply: string): boolean {
  const clauses = clausesOf(trimText(reply, 4000).replace(NEW_FILE, '文件').replace(NAMES, ''))
  return clauses.some((one, place) => {
    if (!MADE.test(one) || !mayClaim(one)) return false
    const isOther = OTHER_RESULT.test(one)
    return FILE_WORD.test(isOther ? one : clauses.slice(0, place + 1).join('\n'))
  })
}

/**
 * A file of the workspace and a link are handed over unless the answer denies that there is one; any other path only
 * when the answer says that it has been written. An example is never handed over.
 */
export function handsOverFile(reply: string, path: string, isInWorkspace: boolean): boolean {
  const isLink = /^file:/i.test(path) && withoutCode(reply).includes(path)
  const pieces = reply.split(path)
  return pieces.slice(1).some((after, place) => {
    const before = (pieces[place] ?? '').replace(OPENING_MARKS, '')
    const sentence = before.split(/[。！？\n!?]/).at(-1) ?? ''
    const clause = `${clausesOf(sentence).at(-1)} ${clausesOf(after)[0]}`
    if (EXAMPLE.test(sentence)) return false
    if (isInWorkspace || isLink) return !ABSENT.test(clause)
    return (MADE.test(clause) || WRITTEN.test(clause)) && mayClaim(clause)
  })
}
