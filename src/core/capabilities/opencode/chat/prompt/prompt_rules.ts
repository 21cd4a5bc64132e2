/** The blocks of rules in a turn's prompt. */
import type { OrvelWorkspaceInfo } from '../../../../../base/assistant/assistant_turn_routes.ts'
import type { TaskScope } from '../../../../../base/assistant/chat_stream.ts'
import { formatOrvelWorkspaceFileTimestamp } from '../../workspace/orvel_workspace.ts'
import { type PromptAttachment, isFileRecord } from '../attachments/chat_attachment.ts'
import { WHOLE_QUESTION_NAME } from './prompt_markers.ts'

const block = (heading: string, rules: readonly (string | false)[]): string =>
  [heading, ...rules.filter(Boolean).map((rule) => `- ${rule}`)].join('\n')

export function buildAttachmentHandlingBlock(records: readonly PromptAttachment[], isQuestionCut: boolean): string {
  const hasFile = records.some(isFileRecord)
  const hasNote = records.some(({ type }) => type === 'note')
  const hasFolder = records.some(({ type }) => type === 'folder')
  if (!hasFile && !hasNote && !hasFolder) return ''
  return block('附件处理策略：', [
    hasFile &&
      '用户选中的文件以 OrvelWorkspace 中的本地备份路径给出，内容不在提示词里；回答前优先用对应的本地文档技能或文件系统工具读取所列路径。',
    hasFile &&
      '文件附件行中的 filePath 是唯一可靠的路径；必须用完整的 filePath 读取，不要使用显示名称、用户的原文件名或当前目录下的相对路径。',
    (hasNote || hasFolder) &&
      '用户选中的笔记和文件夹只给出 id；回答前优先使用本地技能 strivo 和 strivo-note-item，按所列 noteId 或 folderId 读取。',
    hasNote && '附件行中的 noteTypeName 是用户所选笔记的真实类型；问到当前笔记的类型时以它为准。',
    hasFolder &&
      'folderId=0 是内部约定，不是无效的文件夹；读取名为“默认”的来源时，调用 strivo_note_list 并传 parentId=0，不得省略 parentId（省略会列出全部内容）。',
    hasFolder && '最终回复中，folderId=0 的来源一律称为“默认”，不要写成“默认文件夹”“未归属笔记集合”或其他内部解释。',
    (hasNote || hasFolder) &&
      'noteId 只用于读取真实内容或生成 strivo://note 链接，folderId 只用于读取或定位文件夹内容；最终回复用 folderName 称呼文件夹，不给文件夹加 strivo:// 链接，不把 id 当作可见标题。',
    isQuestionCut &&
      `下文的用户问题过长，只是开头部分；问题在附件“${WHOLE_QUESTION_NAME}”中继续，必须读完全文再回答，真正的要求常在末尾。`,
    '不得根据名称或 id 编造附件内容；回答依赖附件时，必须先用合适的本地技能或工具读取。',
  ])
}

export const buildTurnFallbackBlock = (requestedSkill: string, hasAttachments: boolean, scope: TaskScope): string =>
  block('本轮执行兜底：', [
    '用户使用中文时，用中文回答。',
    '最终回答直接给出结果，不要包含内部调试步骤、接口路由或脚本名称。',
    '凡是读取或修改真实的日程、会议、提醒、待办、任务、笔记、文件夹、附件、书架或本地文件，必须先调用对应的工具或技能；调用之前不得给出结论、列表、链接、状态判断或“已完成”。',
    '新增、查询、编辑、删除或完成真实的日程、会议、提醒、待办、任务，必须调用对应的 strivo_schedule_* 原生工具；调用成功之前不得声称已完成，也不得给出 strivo://schedule 链接。',
    '用户明确要求新增日程、会议、提醒、待办或任务时，直接调用 strivo_schedule_create；用户没有给出结束时间的日程按 1 小时计。',
    '查询、列出、读取、新建、重命名、移动、删除真实笔记，先调用 strivo_note_*；不得猜测 strivo://note 链接；最终展示优先使用工具返回的 data.replyText，自行组织条目时使用 item.displayTitle；item.link 是裸协议地址，只用于补全缺失的 Markdown 链接或作为后续跳转参数，不得作为可见文本。',
    '技能安装在用户主目录下的 ~/.strivo/skills；用户说安装技能、技能包或自定义技能时同样如此。',
    '对应的工具不可用、失败或没有返回可用数据时，说明无法确认或无法完成，不得用推测的回答代替。',
    requestedSkill && `本轮指定必需技能 "${requestedSkill}"，最终答案前必须调用该技能或说明无法调用的原因。`,
    hasAttachments &&
      '依据给定的路径、noteId、folderId 或上下文回答，不得编造；最终回复用名称指明来源，不要只写 noteId、folderId 或路径。',
    scope === 'note' && '这是笔记上下文请求，主要依据给定的笔记上下文回答。',
    '不要以“我先处理”“我来看看”“正在执行技能操作”之类的过程性语句结束回答。',
  ])

export function buildOrvelWorkspacePromptBlock(workspace?: Omit<OrvelWorkspaceInfo, 'date'>): string {
  if (!workspace?.dailyPath) return ''
  const stamp = formatOrvelWorkspaceFileTimestamp()
  return block('OrvelWorkspace 输出规则：', [
    `生成文件根目录：${workspace.rootPath || '-'}`,
    `输出目录：${workspace.dailyPath}`,
    '用户要求创建、导出、保存或生成的文件，默认写入输出目录。',
    '不要在 OrvelWorkspace 下创建或使用 YYYY-MM-DD 形式的日期目录；最终文件一律直接放在输出目录中。',
    '文字类文件（Markdown、文本、CSV、网页、代码等）用 write 工具直接写到输出目录，Word、Excel、PPT、PDF 用对应的技能；这两种方式不需要用户确认，其他命令都要他同意，能不用就不用。',
    '不要在 OrvelWorkspace 中创建中间脚本。',
    '必须运行代码时，把临时脚本放在 OrvelWorkspace 之外，最终产物仍直接写入输出目录。',
    `新文件在扩展名前加上当前时间，格式为 filename-${stamp}，例如 report-${stamp}.docx。`,
    '用户给出文件名时，保留其主名，仍在扩展名前加上时间；除非用户明确要求使用完全相同的名称。',
    '返回任何生成文件的路径之前，先确认本地文件存在；工具或技能脚本报告写入成功即可，否则用 glob 查看，不要为此运行命令。',
    '无法确认或路径不存在时，不得声称“已生成文件”，也不要返回裸路径；应说明文件未确认或在本地未找到。',
    '只要生成了本地文档或文件，最终回复就必须列出每一个路径：各占一行，只写编码后的 file:/// URI，从行首开始，不加前缀、列表符号或 Markdown 图片语法，不含反斜杠或未编码的空格；不要写用箭头把用户文件名对应到编码文件名的行。例如：file:///C:/Users/a.png',
    '除非用户给出其他有效的目标位置，不要把生成的文件写入应用源码目录或无关目录。',
  ])
}
