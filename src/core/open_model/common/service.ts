import { isRecord } from '../../../base/is_record.ts'
import { getDisabledMessage, isEnabled } from '../../../base/node/open_model_config.ts'
import { OPEN_MODEL_COMMON_ROUTES, openModelLabel } from '../../../base/open_model_routes.ts'
import { knowledgeApi } from '../../platform/http/knowledge_api.ts'
import { LOG_WRN } from '../../platform/logging/core_log.ts'
import { capabilitiesOf } from '../health.ts'

const MAX_QUESTION_LENGTH = 2000
const MAX_MESSAGE_LENGTH = 1000
const MAX_REQUEST_ID_LENGTH = 240
const OPEN_MODEL_KNOWLEDGE_RATE_LIMIT_WINDOW_MS = 5000

interface KnowledgeClient {
  /** False for a client that has no service to ask. */
  readonly attemptsExternal?: boolean
  query(request: { question: string }): Promise<{ prompt?: unknown; message?: unknown; requestId?: unknown }>
}

interface KnowledgeResult {
  readonly success: boolean
  readonly limited?: boolean
  readonly retryAfterMs?: number
  readonly prompt?: string
  readonly message?: string
  readonly requestId?: string
}

/** Asks the maker's knowledge base about the product, at most once in five seconds for all callers together. */
export class OpenModelCommonService {
  private static instance?: OpenModelCommonService

  static getInstance(): OpenModelCommonService {
    return (this.instance ??= new OpenModelCommonService())
  }

  private readonly knowledgeClient: KnowledgeClient
  private readonly now: () => number
  private lastExternalCallAt = -Infinity

  constructor({ knowledgeClient = createOpenModelCommonKnowledgeClient(), now = Date.now } = {}) {
    this.knowledgeClient = knowledgeClient
    this.now = now
  }

  getHealth() {
    const [enabled, service] = [isEnabled('common'), openModelLabel('common')]
    const contractConfigured = this.knowledgeClient.attemptsExternal !== false
    const queryAvailable = enabled && contractConfigured
    const capabilityDetails = capabilitiesOf(OPEN_MODEL_COMMON_ROUTES).slice(0, queryAvailable ? undefined : 1)
    const message = enabled ? '产品知识库接口契约尚未配置，query 暂不可用。' : getDisabledMessage('common', service)
    return {
      enabled,
      service,
      configKey: 'open_model_config.common',
      rateLimitWindowMs: OPEN_MODEL_KNOWLEDGE_RATE_LIMIT_WINDOW_MS,
      contractConfigured,
      queryAvailable,
      capabilities: capabilityDetails.map(({ path }) => path),
      capabilityDetails,
      ...(queryAvailable ? {} : { message }),
    }
  }

  /** Every failure is a result. */
  async queryKnowledge(body: unknown): Promise<KnowledgeResult> {
    const checked = readQuestion(body)
    if ('message' in checked) return { success: false, limited: false, ...checked }
    if (this.knowledgeClient.attemptsExternal === false)
      return { success: false, limited: false, message: '产品知识库接口契约尚未配置，暂时无法查询。' }
    const now = this.now()
    const retryAfterMs = OPEN_MODEL_KNOWLEDGE_RATE_LIMIT_WINDOW_MS - Math.max(0, now - this.lastExternalCallAt)
    if (retryAfterMs > 0)
      return { success: false, limited: true, retryAfterMs, message: '产品知识库查询频率过高，请稍后重试。' }
    this.lastExternalCallAt = now
    try {
      const answer = await this.knowledgeClient.query(checked)
      const [message, requestId] = [
        cut(answer.message, MAX_MESSAGE_LENGTH),
        cut(answer.requestId, MAX_REQUEST_ID_LENGTH),
      ]
      const trace = requestId ? { requestId } : {}
      return isPrompt(answer.prompt)
        ? { success: true, prompt: answer.prompt, ...(message ? { message } : {}), ...trace }
        : { success: false, message: message || '知识库未返回有效 prompt', ...trace }
    } catch (error) {
      LOG_WRN('[open-model-common] knowledge query failed', error)
      return { success: false, message: '暂时无法从产品知识库获取确认答案，请稍后重试。' }
    }
  }
}

function createOpenModelCommonKnowledgeClient(): KnowledgeClient {
  return {
    attemptsExternal: true,
    async query({ question }) {
      const { code, success, data, message, traceId } = (await knowledgeApi.searchPrompt({ query: question })).data
      return Number(code) === 200 && success === true && isPrompt(data)
        ? { prompt: data, requestId: traceId }
        : { message: cut(message, MAX_MESSAGE_LENGTH) || '知识库查询失败', requestId: traceId }
    },
  }
}

function readQuestion(body: unknown): { question: string } | { message: string } {
  if (!isRecord(body)) return { message: '参数格式非法，请提交有效的知识库查询对象。' }
  if (typeof body['question'] !== 'string') return { message: '参数格式非法，question 必须是字符串。' }
  const question = body['question'].trim()
  if (!question) return { message: '问题不能为空，请输入需要查询的产品使用问题。' }
  if (question.length > MAX_QUESTION_LENGTH)
    return { message: `问题过长，请控制在 ${MAX_QUESTION_LENGTH} 个字符以内。` }
  return 'history' in body ? { message: 'history 参数已不受支持，请只提交当前 question。' } : { question }
}

const isPrompt = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

const cut = (value: unknown, length: number): string => (typeof value === 'string' ? value.trim().slice(0, length) : '')
