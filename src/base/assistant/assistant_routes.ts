/**
 * The assistant's HTTP routes, as "METHOD path" below "/opencode": what each takes (path, query or body) and what its
 * answer carries in `data`. Pages and core both read this table.
 */
export interface AssistantRoutes {
  'POST /skills/install/git': { params: {}; data: Refusal }
  'POST /skills/install/command': { params: {}; data: Refusal }
}

export type AssistantRoute = keyof AssistantRoutes

export const ASSISTANT_ROUTE_PREFIX = '/opencode'

/** The assistant's operations report their failures inside a successful envelope. */
export interface Refusal {
  readonly success: false
  readonly error: string
}
