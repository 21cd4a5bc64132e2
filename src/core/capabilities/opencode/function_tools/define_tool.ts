/** What all function tools share: checked arguments, the call to the core, and one form of answer. */
import { basename } from 'node:path'
import { z } from 'zod'
import { KeyedQueue } from '../../../../base/async.ts'
import { OWN_PERMISSIONS } from '../../../../base/assistant/own_permissions.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import type {
  OPEN_MODEL_BOOK_ROUTES,
  OPEN_MODEL_NOTE_ROUTES,
  OPEN_MODEL_OFFICE_ROUTES,
  OPEN_MODEL_SCHEDULE_ROUTES,
} from '../../../../base/open_model_routes.ts'
import { trimText } from '../common/text_utils.ts'

/** What the server hands to a tool. */
interface ToolContext {
  readonly sessionID: string
  readonly messageID: string
  readonly abort: AbortSignal
  /** Fails when it is refused. */
  readonly ask: (request: {
    readonly permission: string
    readonly patterns: readonly string[]
    readonly always: readonly string[]
    readonly metadata: Readonly<Record<string, unknown>>
  }) => Promise<void>
}

type ApiPath = keyof (typeof OPEN_MODEL_NOTE_ROUTES &
  typeof OPEN_MODEL_SCHEDULE_ROUTES &
  typeof OPEN_MODEL_BOOK_ROUTES &
  typeof OPEN_MODEL_OFFICE_ROUTES)
type Params = Readonly<Record<string, string | number | boolean | undefined>>

export interface ToolCall {
  readonly sessionId: string
  /** Both answer the `data` of a success and throw a `ToolError` otherwise. */
  readonly get: (path: ApiPath, params?: Params) => Promise<unknown>
  readonly post: (path: ApiPath, params: Params, timeoutMs?: number) => Promise<unknown>
  /** Fails unless the rules for `webfetch` allow the address. */
  readonly askToFetch: (url: string) => Promise<void>
  /** Fails unless the user has named the file or agrees. */
  readonly askToUpload: (path: string) => Promise<void>
  /** Fails unless the user agrees to have the memory switched on. */
  readonly askToRemember: (content: string) => Promise<void>
  /**
   * Fails unless the user agrees to delete what `describe` names. If that has changed while he was asked, he is asked
   * again. Gives what he has agreed to.
   */
  readonly askToDelete: (ids: readonly string[], describe: () => Promise<Deletion>) => Promise<Deletion>
}

/** In the user's words, without ids. */
export interface Deletion {
  readonly question: string
  /** Each thing on a line of its own, when there are several. */
  readonly list?: string
}

export interface ToolResult {
  readonly data: unknown
  /** The change that was made; the chat page shows a toast for it. */
  readonly change?: {
    readonly target: 'note' | 'schedule' | 'todo' | 'document'
    readonly kind: 'create' | 'update' | 'delete' | 'move'
  }
  /** A warning for the user that this reading uses many tokens. */
  readonly highCost?: { readonly notice: string; readonly reason: string }
}

/** A failure that the model is told of, so that it can correct its call or tell the user. */
export class ToolError extends Error {
  readonly code: number
  readonly data: unknown

  constructor(code: number, message: string, data?: unknown) {
    super(message)
    this.code = code
    this.data = data
  }
}

class MissingAnswer extends ToolError {}

export const badArguments = (why: string): ToolError => new ToolError(400, `参数有误：${why}`)

const CALL_TIMEOUT_MS = 120_000

/** The output is the core's envelope {code, msg, data} as JSON text, for failures too. */
export function defineTool<Shape extends Record<string, z.ZodType>>(
  description: string,
  args: Shape,
  run: (args: z.output<z.ZodObject<Shape>>, call: ToolCall) => Promise<ToolResult>,
) {
  async function execute(given: unknown, context: ToolContext) {
    /** Whatever fails after that, the core has changed something, or may have. */
    let mayHaveChanged = false
    try {
      const call = connect(context, () => void (mayHaveChanged = true))
      const { data, change, highCost } = await run(parseArguments(args, given), call)
      const metadata = {
        ok: true,
        // The core says success only after the change is stored.
        ...(change && { operationFeedback: { ...change, verified: true } }),
        ...(highCost && { strivoHighCostReadNotice: highCost.notice, strivoHighCostReadReason: highCost.reason }),
      }
      return { output: JSON.stringify({ code: 200, msg: '成功', data }), metadata }
    } catch (error) {
      const { code, data } = error instanceof ToolError ? error : { code: 500, data: undefined }
      const metadata = { ok: false, isRefused: code === 403, isUnknown: mayHaveChanged }
      return { output: JSON.stringify({ code, msg: errorMessage(error), data }), metadata }
    }
  }
  return { description, args, execute }
}

const deletions = new KeyedQueue()

/** Of several in one message each waits for the one before, which may change what the next has to ask. */
export const defineDeletion: typeof defineTool = (description, args, run) => {
  const tool = defineTool(description, args, run)
  const execute: typeof tool.execute = (given, context) =>
    deletions.run(context.messageID, () => tool.execute(given, context))
  return { ...tool, execute }
}

/** The server checks nothing. Models send null for what they leave out, and confuse 15 with "15". */
function parseArguments<Shape extends Record<string, z.ZodType>>(shape: Shape, given: unknown) {
  const entries = Object.entries(fieldsOf(given))
    .filter(([, value]) => value !== null && value !== '')
    .map(([name, value]) => {
      const field = Object.hasOwn(shape, name) ? shape[name] : undefined
      return [name, spellingsOf(value).find((spelling) => field?.safeParse(spelling).success) ?? value]
    })
  const parsed = z.strictObject(shape).safeParse(Object.fromEntries(entries), { error: z.locales.zhCN().localeError })
  if (parsed.success) return parsed.data
  const issues = parsed.error.issues.map(({ path, message }) => [...path, message].join(' '))
  throw badArguments(`${issues.join('；')}。可用参数：${Object.keys(shape).join('、') || '无'}`)
}

function spellingsOf(value: unknown): unknown[] {
  if (typeof value === 'number') return [value, String(value)]
  if (Array.isArray(value)) return [value, value.join(',')]
  if (value === 'true' || value === 'false') return [value, value === 'true']
  return typeof value === 'string' && /^-?\d+$/.test(value) ? [value, Number(value)] : [value]
}

function connect({ sessionID, abort, ask }: ToolContext, onChange: () => void): ToolCall {
  const base = process.env.STRIVO_OPEN_MODEL_BASE_URL ?? ''
  const send = async (path: string, init: RequestInit, timeoutMs = CALL_TIMEOUT_MS) => {
    const signal = AbortSignal.any([abort, AbortSignal.timeout(timeoutMs)])
    const headers = new Headers(init.headers)
    headers.set('authorization', `Bearer ${process.env.OPENCODE_TOOLS_KEY}`)
    const missing = (error: unknown) => {
      throw new MissingAnswer(503, `本地数据服务没有应答，无法确认结果：${errorMessage(error)}`)
    }
    const response = await fetch(base + path, { ...init, headers, signal }).catch(missing)
    if (response.status === 404) throw new ToolError(404, '本地数据接口未启用，暂时无法访问这类数据')
    const { code, msg, data } = fieldsOf(await response.json().catch(missing))
    if (code !== 200) throw new ToolError(Number(code) || 500, trimText(msg) || '服务异常')
    return data
  }
  return {
    sessionId: sessionID,
    get(path, params = {}) {
      const query = new URLSearchParams()
      for (const [name, value] of Object.entries(params)) if (value !== undefined) query.set(name, String(value))
      return send(`${path}?${query.toString()}`, {})
    },
    async post(path, params, timeoutMs) {
      const headers = { 'content-type': 'application/json' }
      try {
        const data = await send(path, { method: 'POST', headers, body: JSON.stringify(params) }, timeoutMs)
        onChange()
        return data
      } catch (error) {
        if (error instanceof MissingAnswer) onChange()
        throw error
      }
    },
    askToFetch: (url) => ask({ permission: 'webfetch', patterns: [url], always: [], metadata: { url } }),
    async askToUpload(path) {
      const metadata = { filepath: path, question: `把「${basename(path)}」上传到您的书架？`, list: path }
      await ask({ permission: OWN_PERMISSIONS.upload, patterns: [path], always: [], metadata }).catch(tellRefusal)
    },
    async askToRemember(content) {
      const question = '本地记忆现在是关闭的。开启后，溪溪会把您要它记住的内容存在这台电脑上，以后的对话都会用到。'
      const metadata = { question, list: content }
      await ask({ permission: OWN_PERMISSIONS.memory, patterns: ['*'], always: [], metadata }).catch(tellRefusal)
    },
    async askToDelete(ids, describe) {
      // Without a pattern the server would ask nobody.
      const patterns = ids.length ? ids : ['*']
      for (let found = await describe(); ;) {
        const asked = found
        const metadata = { ...asked }
        await ask({ permission: OWN_PERMISSIONS.delete, patterns, always: [], metadata }).catch(tellRefusal)
        found = await describe()
        if (JSON.stringify(found) === JSON.stringify(asked)) return asked
      }
    },
  }
}

/** Without the words that the server puts in front. The user may see the first sentence, the model reads all. */
function tellRefusal(error: unknown): never {
  const message = errorMessage(error)
  const given = message.split(/following feedback:\s*/)[1]
  // Of several refusals at once, only one comes with its reason.
  const reason = given ?? (message.includes('rejected permission') ? '没有得到允许，什么也没有改变' : message)
  throw new ToolError(403, reason.split('。')[0] ?? '', { reason })
}
