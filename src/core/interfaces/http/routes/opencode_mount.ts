import type { NextFunction, Request, Response } from 'express'

/**
 * Hands a request to the assistant's routes, which are loaded at the first one. Those of its timed tasks, which each
 * start of the program asks, do without the rest: that is some 10 MB.
 */
export async function opencodeMount(request: Request, response: Response, next: NextFunction): Promise<void> {
  const router = request.path.startsWith('/automation/')
    ? (await import('../assistant/automation_router.ts')).automation_router
    : (await import('../assistant/opencode_router.ts')).opencode_router
  router(request, response, next)
}
