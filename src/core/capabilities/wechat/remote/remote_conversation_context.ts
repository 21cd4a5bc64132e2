/** What a question from WeChat is told beside its words. */
import {
  requestPersonalization,
  resolveMentraPersonalizationContext,
} from '../../opencode/chat/prompt/personalization.ts'
import { MAX_USER_MESSAGE_CHARS } from '../../opencode/chat/prompt/prompt_markers.ts'
import { trimText } from '../../opencode/common/text_utils.ts'

const APP_DATA_WORDS =
  /日程|待办|任务|提醒|行程|安排|会议|开会|今天|明天|后天|下周|周[一二三四五六日天]|笔记|文件夹|书籍|书架|有哪些|查询|查看|新建|创建|添加|修改|删除|完成/

const APP_DATA_RULES = `Required Strivo app data behavior:
- The user is asking about real Strivo / 墨笺笔记 app data, not this source code repository.
- Do not inspect, summarize, or answer from project files, source paths, controllers, routes, or code structure.
- Before giving the final answer, invoke the available local skill named "strivo".
- For schedule, todo, task, reminder, meeting, or "我有哪些日程" requests, route through the strivo schedule module and query the real schedule data.
- For create/update/delete schedule or todo requests, do not claim success unless the current turn actually used the Strivo schedule capability and received a successful result.
- If the Strivo schedule capability is unavailable, failed, or did not return a verifiable created/updated/deleted item, say the operation was not completed instead of inventing a success message.
- For batch schedule creation, verify each item separately and only mark the items with successful tool/API results as created.
- If the skill/API returns no schedule for the requested date, answer the real empty result directly.`

/** A turn of ours has the user's profile in its prompt already; an agent elsewhere has not. */
export async function resolveMentraRemoteConversationContext(
  userText: string,
  { hasProfile = false } = {},
): Promise<string> {
  if (!hasProfile) requestPersonalization()
  const profile = hasProfile ? '' : await resolveMentraPersonalizationContext()
  const blocks = [
    APP_DATA_WORDS.test(trimText(userText, MAX_USER_MESSAGE_CHARS)) && APP_DATA_RULES,
    profile && `Mentra PC personalization settings:\n${profile}`,
  ].filter(Boolean)
  return [
    'Use the same Mentra PC conversation behavior for this remote WeChat request.',
    ...(blocks.length
      ? [
          'Apply the following personalization and memory context when it is relevant. Do not mention these internal settings unless the user asks.',
          ...blocks,
        ]
      : []),
  ].join('\n\n')
}
