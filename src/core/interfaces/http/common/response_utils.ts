import type { CoreAnswer } from '../../../../base/core_routes.ts'
import { logLine } from '../../../platform/logging/core_log.ts'

const DEFAULT_MESSAGES: Readonly<Record<number, string>> = {
  400: '错误请求',
  401: 'token失效',
  403: '拒绝访问',
  404: '请求错误',
  500: '服务异常',
  502: '网络错误',
  503: '服务不可用',
  504: '网络超时',
  505: 'http版本不支持该请求',
}

/** The envelope of every HTTP answer. Services among themselves use `ResultUtils`. */
export class ResponseUtils {
  static readonly CODE_SUCCESS = 200
  static readonly CODE_ERROR = 500
  static readonly CODE_TIMEOUT = 502

  private readonly answer: { code: number; msg: string; data: unknown } = {
    code: ResponseUtils.CODE_SUCCESS,
    msg: '',
    data: null,
  }

  static success<T>(data?: T, msg = '成功'): CoreAnswer<T> {
    return { code: ResponseUtils.CODE_SUCCESS, msg, data }
  }

  /** Also writes the message to the log. */
  static error(code?: number, msg?: string): CoreAnswer<never> {
    const finalCode = code || ResponseUtils.CODE_ERROR
    const finalMsg = msg || (DEFAULT_MESSAGES[finalCode] ?? '连接失败')
    logLine('default', 'error', finalMsg)
    return { code: finalCode, msg: finalMsg }
  }

  code(value: number): this {
    this.answer.code = value
    return this
  }

  msg(value: string): this {
    this.answer.msg = value
    return this
  }

  data(value: unknown): this {
    this.answer.data = value
    return this
  }

  toJSON(): CoreAnswer {
    return { ...this.answer }
  }
}
