import type { NextFunction, Request, Response } from 'express'

/** Hands a request to the assistant's routes, which are loaded at the first one. */
export async function opencodeMount(request: Request, response: Response, next: NextFunction): Promise<void> {
  const { opencode_router } = await import('../assistant/opencode_router.ts')
  opencode_router(request, response, next)
}
