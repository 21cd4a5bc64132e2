/** One request that the cloud received. */
export interface LoggedRequest {
  readonly time: number
  readonly method: string
  readonly path: string
  readonly userId: string
  /** The fields sent, long ones cut, secrets masked. */
  readonly fields: Readonly<Record<string, string>>
  /** The HTTP status answered; 0 while there is no answer, and for ever when the connection was cut. */
  status: number
  /** The code answered; 0 when the answer had none. */
  code: number
}

const KEPT = 20_000
const LONGEST_FIELD = 4000
const SECRET = /^(pwd|apiKey|refreshToken|readPwd|oldReadPwd|newReadPwd|sign|code|tempToken)$/

export class RequestLog {
  private requests: LoggedRequest[] = []

  /** Keeps a request as it comes in; its answer is written into the entry later. */
  add(request: LoggedRequest): LoggedRequest {
    this.requests.push(request)
    if (this.requests.length > KEPT) this.requests = this.requests.slice(KEPT / 2)
    return request
  }

  /** Requests whose path ends so, oldest first. */
  list(path = ''): LoggedRequest[] {
    return this.requests.filter((request) => request.path.endsWith(path))
  }

  clear(): void {
    this.requests = []
  }
}

export function loggedFields(fields: Iterable<[string, string]>): Record<string, string> {
  return Object.fromEntries(
    [...fields].map(([name, value]) => [name, SECRET.test(name) && value ? '***' : value.slice(0, LONGEST_FIELD)]),
  )
}
