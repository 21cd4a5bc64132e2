/** The documents and folders of the bookshelf's office centre. */
import { quoteWords } from '../../../../base/assistant/quote_words.ts'
import { delay } from '../../../../base/async.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { DOCUMENT_ON_ITS_WAY } from '../../../../base/open_model_routes.ts'
import { trimText } from '../common/text_utils.ts'
import { type ToolCall, ToolError, defineDeletion, defineTool } from './define_tool.ts'
import { formerNames, rememberRename } from './former_names.ts'
import { formatTime, offset, text } from './fields.ts'
import { pageOf, recordsOf, textPageOf, withTimeTexts } from './presentation.ts'

const BASE = '/open-model-office'
const LONGEST_WAIT_MS = 90_000
const ASK_AGAIN_MS = 500

const KINDS = {
  document: { word: ' Office 文档', list: 'documents' },
  folder: { word: ' Office 文件夹', list: 'folders' },
} as const
type Kind = keyof typeof KINDS

const localIdOf = (kind: Kind) => text(`strivo_office_list 结果中该${KINDS[kind].word}的 id`)

export const OFFICE_TOOLS = {
  strivo_office_list: defineTool(
    '浏览 Office 中心的文件夹（kind=folder）和文档（kind=document）。不传 parentId 时列出所有层级。Office 文档不是笔记，只显示名称，不加链接。',
    { parentId: text('只看这个文件夹').optional(), keyword: text('名称中的关键词').optional(), offset },
    async ({ offset: from, ...args }, call) => {
      const { folders, documents } = fieldsOf(await call.get(`${BASE}/list`, args))
      return { data: pageOf([...recordsOf(folders), ...recordsOf(documents)].map(withTimeTexts), from) }
    },
  ),
  strivo_office_read: defineTool(
    '读取 Office 中心文档；还在云端的会先下载，文件大时可能要稍后再读一次。纯文本文档返回 content（带 nextOffset 时可继续读取）；Word、Excel、PPT、PDF 返回 contentType=file 和 localPath，再用对应技能读取该文件。',
    { localId: localIdOf('document'), offset },
    async ({ localId, offset: from }, call) => {
      const document = await readDocument(call, localId)
      return {
        data: document.contentType === 'text' ? { ...document, ...textPageOf(document.content, from) } : document,
      }
    },
  ),
  strivo_office_rename: renameTool('document', '新名称，保留原来的扩展名'),
  strivo_office_move: moveTool('document'),
  strivo_office_delete: deleteTool('document'),
  strivo_office_create_folder: defineTool(
    '在 Office 中心新建文件夹。名称在整个 Office 中心内不能重复。',
    { name: text('文件夹名称'), parentId: text('上级文件夹的 id；默认是最上层').optional() },
    async (args, call) => {
      const folder = fieldsOf(await call.post(`${BASE}/folder/create`, args))
      return { data: { ...folder, replyText: `已创建 Office 文件夹「${args.name}」` } }
    },
  ),
  strivo_office_rename_folder: renameTool('folder', '新名称'),
  strivo_office_move_folder: moveTool('folder'),
  strivo_office_delete_folder: deleteTool('folder'),
}

/** The first request begins the download of a document that only the cloud has. */
async function readDocument(call: ToolCall, localId: string): Promise<Record<string, unknown>> {
  const end = Date.now() + LONGEST_WAIT_MS
  for (;;)
    try {
      return fieldsOf(await call.get(`${BASE}/document/content`, { localId }))
    } catch (error) {
      if (errorMessage(error) !== DOCUMENT_ON_ITS_WAY || Date.now() > end) throw error
      await delay(ASK_AGAIN_MS)
    }
}

function renameTool(kind: Kind, nameDescription: string) {
  const { word } = KINDS[kind]
  const fields = { localId: localIdOf(kind), name: text(nameDescription) }
  return defineTool(`重命名一个${word}。`, fields, async (args, call) => {
    const old = await findNode(call, kind, args.localId)
    await rememberRename(keysOf(old), trimText(old.name), args.name)
    const node = fieldsOf(await call.post(`${BASE}/${kind}/rename`, args))
    return { data: { ...node, replyText: `已将${word}重命名为「${args.name}」` } }
  })
}

function moveTool(kind: Kind) {
  const { word } = KINDS[kind]
  const fields = { localId: localIdOf(kind), parentId: text('目标文件夹的 id；"0" 是最上层') }
  return defineTool(`把一个${word}移动到 Office 中心的另一个文件夹。`, fields, async (args, call) => {
    const node = fieldsOf(await call.post(`${BASE}/${kind}/move`, args))
    return { data: { ...node, replyText: `已移动${word}「${trimText(node.name)}」` } }
  })
}

function deleteTool(kind: Kind) {
  const { word } = KINDS[kind]
  return defineDeletion(
    `删除一个${word}${kind === 'folder' ? '及其中的全部内容' : ''}，无法恢复。直接调用：程序会自己请用户确认，不要先在对话中询问。`,
    { localId: localIdOf(kind) },
    async ({ localId }, call) => {
      const describe = async () => {
        const node = await findNode(call, kind, localId)
        const name = word + quoteWords(trimText(node.name), '「」')
        const known = name + (await whichOf(call, kind, node)) + (await formerNamesOf(node))
        if (kind === 'document') return { name, question: `删除${known}？\n删除后无法恢复。` }
        const inside = await contentsOf(call, localId)
        const content = inside.length ? `其中的 ${inside.length} 项内容会一并删除，` : ''
        return { name, question: `删除${known}？\n${content}无法恢复。`, list: inside.join('\n') }
      }
      const { name } = await describe()
      await call.askToDelete([localId], describe)
      await call.post(`${BASE}/${kind}/delete`, { localId })
      return { data: { localId, replyText: `已删除${name}` }, change: { target: 'document', kind: 'delete' } }
    },
  )
}

async function findNode(call: ToolCall, kind: Kind, localId: string): Promise<Record<string, unknown>> {
  const { word, list } = KINDS[kind]
  const node = recordsOf(fieldsOf(await call.get(`${BASE}/list`))[list]).find(({ id }) => id === localId)
  if (!node) throw new ToolError(500, `${word.trim()}不存在或不属于 Office 中心`)
  return node
}

/** Of several with one name, the folder and the time of the last change tell which one is meant. */
async function whichOf(call: ToolCall, kind: Kind, { id, name, updatedAt }: Record<string, unknown>): Promise<string> {
  const all = fieldsOf(await call.get(`${BASE}/list`))
  if (recordsOf(all[KINDS[kind].list]).filter((node) => node.name === name).length < 2) return ''
  const changed = `${formatTime(Number(updatedAt))} 修改`
  for (const folder of recordsOf(all.folders)) {
    const inside = fieldsOf(await call.get(`${BASE}/list`, { parentId: String(folder.id) }))
    if (recordsOf(inside[KINDS[kind].list]).some((node) => node.id === id))
      return `（在${quoteWords(trimText(folder.name), '「」')}中，${changed}）`
  }
  return `（在最上层，${changed}）`
}

const keysOf = ({ kind, id }: Record<string, unknown>): string[] => [`office-${String(kind)}:${String(id)}`]

const formerNamesOf = (node: Record<string, unknown>): Promise<string> => formerNames(keysOf(node), trimText(node.name))

/** The names of everything in the folder, at any depth. */
async function contentsOf(call: ToolCall, parentId: string, seen = new Set<unknown>()): Promise<string[]> {
  seen.add(parentId)
  const { folders, documents } = fieldsOf(await call.get(`${BASE}/list`, { parentId }))
  const names: string[] = []
  for (const node of recordsOf(documents)) names.push(trimText(node.name) + (await formerNamesOf(node)))
  for (const node of recordsOf(folders)) {
    if (seen.has(node.id)) continue
    const name = `${trimText(node.name)}（文件夹）${await formerNamesOf(node)}`
    names.push(name, ...(await contentsOf(call, String(node.id), seen)))
  }
  return names
}
