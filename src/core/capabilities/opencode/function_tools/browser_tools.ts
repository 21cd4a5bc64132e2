import { z } from 'zod'
import { getStrivoBrowserHostService } from '../plugins/browser/browser_host_service.ts'
import { BROWSER_EXTERNAL_EFFECTS, STRIVO_BROWSER_STATUS_TOOL } from '../plugins/browser/browser_tool_protocol.ts'
import { ToolError, defineTool } from './define_tool.ts'
import { text } from './fields.ts'

const ref = text('strivo_browser_snapshot 返回的元素 ref')
const effect = z.enum(BROWSER_EXTERNAL_EFFECTS).optional().describe('动作会产生外部影响时必须声明')
const url = text('http(s) 网址')
const tabId = text('标签页的 id')

const TOOLS: Record<string, [description: string, args: Record<string, z.ZodType>]> = {
  [STRIVO_BROWSER_STATUS_TOOL]: ['检查与用户 Chrome 的连接。', {}],
  strivo_browser_snapshot: ['读取当前页面的结构和元素 ref。操作页面之前必须先调用。', {}],
  strivo_browser_click: ['点击页面元素。', { ref, effect }],
  strivo_browser_type: ['在页面元素中输入文字，不得输入密码等敏感信息。', { ref, text: text('要输入的文字'), effect }],
  strivo_browser_press: ['在页面元素上按键。', { ref, key: text('按键名称，如 Enter'), effect }],
  strivo_browser_open_tab: ['在新标签页打开网址。', { url }],
  strivo_browser_select_tab: ['切换到一个标签页。', { tabId }],
  strivo_browser_close_tab: ['关闭一个标签页。', { tabId }],
  strivo_browser_navigate: ['让当前标签页打开网址。', { url }],
}

export const BROWSER_TOOLS = Object.fromEntries(
  Object.entries(TOOLS).map(([toolName, [description, args]]) => [
    toolName,
    defineTool(description, args, async (given, { sessionId }) => {
      const answer = await getStrivoBrowserHostService().dispatch({ ...given, toolName, sessionId })
      if (!answer.ok) throw new ToolError(503, answer.error.message, answer)
      return { data: answer.data }
    }),
  ]),
)
