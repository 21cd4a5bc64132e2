import { z } from 'zod'
import { quoteWords } from '../../../../base/assistant/quote_words.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { trimText } from '../common/text_utils.ts'
import { type Deletion, type ToolCall, ToolError, type ToolResult, defineDeletion, defineTool } from './define_tool.ts'
import { formerNames, rememberRename } from './former_names.ts'
import { endOf, formatTime, offset, startOf, text, time, title } from './fields.ts'
import { linkTo, pageOf, recordsOf, textPageOf, withTimeTexts } from './presentation.ts'

const BASE = '/open-model-note'
/** The user is warned once when a turn has read this many notes. */
const BULK_READ_COUNT = 10

const range = {
  startTime: time('只要在此之后创建的').optional(),
  endTime: time('只要在此之前创建的，只写日期时包含当天').optional(),
}
const type = z.enum(['file', 'folder']).default('file').describe('file 是笔记（默认），folder 是文件夹')
const ids = text('笔记或文件夹的 id，来自查询结果；多个同类对象用英文逗号分隔')
const parentId = text('所在文件夹的 id，来自 strivo_note_list；"0"（默认）是默认文件夹').default('0')

const readsOfTurn = new Map<string, number>()

export const forgetNoteReads = (sessionId: string): void => void readsOfTurn.delete(sessionId)

export const NOTE_TOOLS = {
  strivo_note_list: defineTool(
    '浏览用户的文件夹和笔记（名称、摘要、时间，不含正文）。不传 parentId 列出全部文件夹和全部笔记，文件夹在前；parentId="0" 只列出默认文件夹中的笔记。结果带 nextOffset 时还有更多。按内容找笔记请用 strivo_note_search。',
    {
      // The core finds nothing in a folder that it doesn't know, as if that were empty.
      parentId: z
        .string()
        .trim()
        .regex(/^[\w-]+$/, '须是文件夹的 id，不是名称')
        .optional()
        .describe('文件夹 id'),
      recursive: z.boolean().optional().describe('是否包含所有子文件夹的内容'),
      ...range,
      offset,
    },
    async ({ offset: from, ...args }, call) => listed(await call.get(`${BASE}/list`, { ...args, ...inMs(args) }), from),
  ),

  strivo_note_file_list: defineTool(
    '查找笔记（不含文件夹），最多 50 篇。不传 keyword 时返回最近创建的笔记，适合“最近的笔记”“上周的笔记”；传多个关键词时命中任意一个即可。',
    { keyword: text('关键词，多个用英文逗号分隔').optional(), ...range, offset },
    async ({ offset: from, ...args }, call) =>
      listed(await call.get(`${BASE}/fileList`, { ...args, ...inMs(args) }), from),
  ),

  strivo_note_search: defineTool(
    '在笔记的标题、摘要、正文和文件夹名称中搜索，最多 50 条，最相关的在前。时间范围也用于文件夹（按它的创建时间）；要看一个文件夹里的笔记，把它的 id 作为 parentId 传给 strivo_note_list。matchSnippet 只是片段，回答内容问题前请用 strivo_note_read 读取。没有结果时换更短的关键词再试。',
    { keyword: text('一个简短的关键词或短语，不要传整句问题'), ...range, offset },
    async ({ offset: from, ...args }, call) => {
      const found = recordsOf(await call.get(`${BASE}/search`, { ...args, ...inMs(args) }))
      const isNamedSo = ({ name }: Record<string, unknown>) =>
        trimText(name).toLowerCase() === args.keyword.toLowerCase()
      return listed(
        found.toSorted((a, b) => Number(isNamedSo(b)) - Number(isNamedSo(a))),
        from,
      )
    },
  ),

  strivo_note_read: defineTool(
    '读取一篇笔记的正文（文字、手写识别、录音转写、思维导图均可）。正文里的“今天”“周五”从 createTimeText 算起。长笔记分段返回，结果带 nextOffset 时可继续读取。加密笔记无法读取。',
    { id: text('笔记 id，来自查询结果或本轮提示中的 noteId'), offset },
    async (args, call) => {
      const note = await readNote(call, args.id)
      if (note.isEncrypted === true) return { data: { ...note, replyText: '该笔记已加密，内容不可读取' } }
      const page = textPageOf(note.content, args.offset)
      const highCost = args.offset ? undefined : judgeCost(call.sessionId, page.nextOffset !== undefined)
      return { data: { ...note, ...page }, highCost }
    },
  ),

  strivo_note_create_file: defineTool(
    '新建一篇真实的文字笔记并保存。只在用户明确要求新建、保存或修改笔记时使用。已有笔记的正文无法修改：用户要求修改时，用它另建一篇改好的，放在原笔记的 parentId 中，标题后加“（修改稿）”，原笔记保留不动（其中的图片、批注和历史版本不会带过去），并如实告诉用户；用户没有要求删除时，不要删除原笔记。',
    {
      name: title('笔记标题'),
      markdown: z
        .string()
        .default('')
        .describe(
          '笔记正文，Markdown。不认反斜杠转义；要一字不差的文字放在 ``` 代码块中。笔记不能显示公式和链接：公式写成 a²+b²=c² 这样的文字，不写 LaTeX；网址直接写出；不写 <br> 等 HTML 标签',
        ),
      parentId,
    },
    async (args, call) => {
      const note = asNote(fieldsOf(await call.post(`${BASE}/file/create`, args)))
      const replyText = `已创建笔记 ${note.displayTitle}`
      return { data: { ...note, replyText }, change: { target: 'note', kind: 'create' } }
    },
  ),

  strivo_note_create_folder: defineTool(
    '新建笔记文件夹。结果中的 id 可作为其他笔记工具的 parentId。同一位置不能有同名文件夹。',
    { name: title('文件夹名称'), parentId: text('上级文件夹的 id；"0"（默认）是最上层').default('0') },
    async (args, call) => {
      const { dirId, tempId } = fieldsOf(await call.post(`${BASE}/folder/create`, args))
      return {
        data: { id: dirId || tempId, name: args.name, type: 'folder', replyText: `已创建文件夹「${args.name}」` },
      }
    },
  ),

  strivo_note_rename: defineTool(
    '重命名一篇笔记或一个文件夹。先查询得到 id。',
    { id: text('笔记或文件夹的 id'), name: title('新名称'), type },
    async ({ type: kind, id, name }, call) => {
      const [old] = await findItems(call, kind, id)
      if (old) await rememberRename([`${kind}:${id}`], plainName(old.name), name)
      await call.post(`${BASE}/${kind}/rename`, { id, name })
      // Of several at once, the wrong one may be named: the old name tells.
      const renamed = `${labelOf(old ?? {})}已重命名为`
      if (kind === 'folder') return { data: { id, name, replyText: `文件夹${renamed}「${name}」` } }
      const note = asNote({ id, name })
      const replyText = `笔记${renamed} ${note.displayTitle}`
      return { data: { ...note, replyText }, change: { target: 'note', kind: 'update' } }
    },
  ),

  strivo_note_move: defineTool(
    '把笔记或文件夹移动到另一个文件夹。先查询得到它们和目标文件夹的 id。',
    { id: ids, parentId: text('目标文件夹的 id；"0" 对笔记是默认文件夹，对文件夹是最上层'), type },
    async ({ type: kind, ...args }, call) => {
      const names = await namesOf(call, kind, args.id)
      const target = args.parentId === '0' ? undefined : (await namesOf(call, 'folder', args.parentId))[0]
      await call.post(`${BASE}/${kind}/move`, args)
      const replyText = `已将 ${names.join('、')} 移动到${target ?? (kind === 'file' ? '默认文件夹' : '最上层')}`
      return { data: { ...args, replyText }, change: kind === 'file' ? { target: 'note', kind: 'move' } : undefined }
    },
  ),

  strivo_note_delete: defineDeletion(
    '删除笔记（移入回收站）或文件夹（其中的笔记一起移入回收站，不要再单独删除）。先查询得到 id，然后直接调用：程序会自己请用户确认，不要先在对话中询问。',
    { id: ids, type },
    async ({ id, type: kind }, call) => {
      const wanted = splitIds(id)
      // Read once: a namesake that comes or goes while the user is asked changes nothing of what he was told.
      const all = recordsOf(await call.get(`${BASE}/list`))
      const describe = () => (kind === 'file' ? describeNotes(call, id, all) : describeFolders(call, id, all))
      const { list: contents } = await call.askToDelete(wanted, describe)
      // Without links: they would lead nowhere now.
      const names = (await findItems(call, kind, id)).map((item) => labelOf(item ?? {})).join('、')
      await call.post(`${BASE}/${kind}/delete`, { id })
      const replyText =
        kind === 'file'
          ? `已删除笔记${names}，可在回收站找回。`
          : `已删除文件夹${names}${contents ? '，其中的笔记已移入回收站' : ''}。`
      return { data: { id, replyText }, change: { target: 'note', kind: 'delete' } }
    },
  ),
}

async function describeNotes(call: ToolCall, list: string, all: Items): Promise<Deletion> {
  const [first = '', ...others] = await labelsOf(call, 'file', list, all)
  const [what, names] = others.length ? [`这 ${others.length + 1} 篇笔记`, [first, ...others]] : [`笔记${first}`, []]
  return { question: `删除${what}？\n删除后可以在回收站找回。`, list: names.join('\n') }
}

async function describeFolders(call: ToolCall, list: string, all: Items): Promise<Deletion> {
  const folders = await labelsOf(call, 'folder', list, all)
  const parents = splitIds(list)
  const inside = await Promise.all(
    parents.map(async (parentId) => recordsOf(await call.get(`${BASE}/list`, { parentId, recursive: true }))),
  )
  const contents = await Promise.all(
    inside.flat().map(async (item) => {
      const name = plainName(item.name)
      return name + (item.type === 'folder' ? '（文件夹）' : '') + (await formerNames(keysOf(item), name))
    }),
  )
  const effect = contents.length
    ? `其中的 ${contents.length} 项内容会一并删除，笔记可以在回收站找回。`
    : '里面没有内容。'
  return { question: `删除文件夹${folders.join('、')}？\n${effect}`, list: contents.join('\n') }
}

function inMs({ startTime, endTime }: { startTime?: string; endTime?: string }) {
  return { startTime: startTime && startOf(startTime), endTime: endTime && endOf(endTime) }
}

function listed(list: unknown, from?: number): ToolResult {
  const items = recordsOf(list).map(({ tempId: _former, ...item }) =>
    withTimeTexts(item.type === 'folder' ? item : asNote(item)),
  )
  return { data: pageOf(items, from) }
}

function asNote(note: Record<string, unknown>): Record<string, unknown> & { displayTitle: string } {
  return { ...note, title: note.name, ...linkTo('note', note.id, note.name) }
}

const readNote = async (call: ToolCall, id: string) =>
  asNote(withTimeTexts(fieldsOf(await call.get(`${BASE}/file/content`, { id }))))

const splitIds = (list: string): string[] => [...new Set(list.split(',').map((id) => id.trim()))].filter(Boolean)

/** Names are stored with "<" escaped. */
const plainName = (name: unknown): string => trimText(name).replaceAll('&lt;', '<') || '未命名'

/** As the user is shown them: a note with its link. */
async function namesOf(call: ToolCall, kind: 'file' | 'folder', list: string): Promise<string[]> {
  const named = await findItems(call, kind, list)
  if (kind === 'file') return named.map((item) => asNote(item ?? {}).displayTitle)
  return named.map((item) => (item ? `文件夹${labelOf(item)}` : '指定的文件夹'))
}

/** Fails for what has no name: nobody can agree to its deletion. */
async function labelsOf(call: ToolCall, kind: 'file' | 'folder', list: string, all: Items): Promise<string[]> {
  const items = await findItems(call, kind, list)
  return Promise.all(
    items.map(async (item) => {
      if (!item) throw new ToolError(404, '文件夹不存在，请先用 strivo_note_list 查询它的 id')
      const former = await formerNames([`${kind}:${String(item.id)}`], plainName(item.name))
      return labelOf(item) + whichOf(item, kind, all) + former
    }),
  )
}

/** Of several with one name, the folder tells which one is meant, and within a folder the time in the list of notes. */
function whichOf(item: Items[number], kind: 'file' | 'folder', all: Items): string {
  const namesakes = all.filter(({ id, type: one, name }) => one === kind && name === item.name && id !== item.id)
  const placeOf = ({ parentId }: Items[number]) => {
    const folder = all.find(({ id, tempId }) => [id, tempId].includes(parentId))
    return folder ? `在${labelOf(folder)}中` : kind === 'file' ? '在默认文件夹中' : '在最上层'
  }
  const place = placeOf(item)
  const isBeside = (one: Items[number]) => placeOf(one) === place
  const marks = [
    ...(namesakes.every(isBeside) ? [] : [place]),
    ...(namesakes.some(isBeside) ? [`${formatTime(Number(item.updateTime))} 修改`] : []),
  ]
  return marks.length ? `（${marks.join('，')}）` : ''
}

const keysOf = ({ type: kind, id }: Record<string, unknown>): string[] => [`${String(kind)}:${String(id)}`]

const labelOf = ({ name }: Record<string, unknown>): string => quoteWords(plainName(name), '「」')

type Items = ReturnType<typeof recordsOf>

const itemsOf = async (call: ToolCall, kind: 'file' | 'folder') =>
  recordsOf(await call.get(`${BASE}/list`)).filter((item) => item.type === kind)

/** Undefined for a folder that is gone. What was made in this conversation may have its cloud id by now. */
async function findItems(call: ToolCall, kind: 'file' | 'folder', list: string) {
  const wanted = splitIds(list)
  if (!wanted.length) throw new ToolError(400, '缺少参数id')
  const items = await itemsOf(call, kind)
  return Promise.all(
    wanted.map(async (id) => {
      const item = items.find((one) => one.id === id || one.tempId === id)
      return item ?? (kind === 'file' ? await readNote(call, id) : undefined)
    }),
  )
}

function judgeCost(sessionId: string, isLong: boolean): ToolResult['highCost'] {
  const count = (readsOfTurn.get(sessionId) ?? 0) + 1
  readsOfTurn.set(sessionId, count)
  if (count === BULK_READ_COUNT) return { reason: 'bulk', notice: '正在读取较多笔记，耗时和用量会有所增加' }
  return isLong && count === 1 ? { reason: 'long-note', notice: '这篇笔记较长，读取的耗时和用量会有所增加' } : undefined
}
