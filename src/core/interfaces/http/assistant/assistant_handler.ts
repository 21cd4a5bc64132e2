import type { Request, Response } from 'express'
import type { AssistantRoute, AssistantRoutes } from '../../../../base/assistant/assistant_routes.ts'

export interface AssistantRequest {
  /** Unchecked, like the query. A body that is no record is an empty one. */
  readonly body: Record<string, unknown>
  readonly query: Record<string, unknown>
  readonly path: Readonly<Partial<Record<string, string>>>
  readonly request: Request
  /** For a handler that answers by itself, with a file or a stream. What it returns is then not sent. */
  readonly response: Response
}

/** Each returns the `data` of its answer. What it throws becomes status 502 with the error's message. */
export type AssistantHandlers = {
  readonly [R in AssistantRoute]: (
    request: AssistantRequest,
  ) => AssistantRoutes[R]['data'] | Promise<AssistantRoutes[R]['data']>
}
