/** What the cloud says; 200 is success. Data from outside: whoever reads `data` checks what he uses. */
export interface CloudAnswer<T = unknown> {
  readonly code?: number
  readonly msg?: string
  readonly message?: string
  readonly success?: boolean
  readonly data?: T
  /** The cloud's name for this request, in the answers of the knowledge base. */
  readonly traceId?: string
  /** The cloud's clock in ms, in the answers that need it. */
  readonly sysTime?: number
  /** Something in the list could not be read and was left out: what is absent need not have been deleted. */
  readonly hasGaps?: boolean
}

export interface CloudResponse<T = unknown> {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  readonly data: CloudAnswer<T>
}

/** A body that is no JSON object reads as an answer without a code. */
export function readAnswer(text: string): CloudAnswer {
  try {
    const answer: unknown = JSON.parse(text)
    return typeof answer === 'object' && answer !== null ? answer : {}
  } catch {
    return {}
  }
}

/** Whether the cloud itself has answered, by code or HTTP status: from 502 to 504 a gateway says that it is out of reach. */
export const isAnswered = (code: number | undefined): boolean => code !== undefined && !(code >= 502 && code <= 504)

/** The cloud has looked at the call and turned it down. */
export const isRefused = (code: number | undefined): boolean => isAnswered(code) && code !== 200
