import { type RequestHandler, Router } from 'express'
import type { CoreRoute } from '../../../../base/core_routes.ts'
import type { RouteHandler } from '../common/required.ts'

/** The handlers of all routes below a prefix, each named as the rest of its path. Controllers are such tables. */
export type HandlersBelow<Prefix extends string> = {
  readonly [R in CoreRoute as R extends `${Prefix}/${infer Rest}` ? Rest : never]: RouteHandler<R> | OnlyBy<R>
}

type Method = 'get' | 'post'

interface OnlyBy<R extends CoreRoute> {
  readonly method: Method | readonly Method[]
  readonly handler: RouteHandler<R>
}

interface MountedRouter<Prefix extends string> {
  readonly prefix: Prefix
  readonly router: Router
}

/** A router whose paths and handlers the compiler checks against the route table. Most routes take any method. */
export function coreRouter<Prefix extends string>(
  prefix: Prefix,
  handlers: HandlersBelow<Prefix>,
): MountedRouter<Prefix> {
  const router = Router({ caseSensitive: true })
  for (const [path, entry] of Object.entries<unknown>(handlers)) {
    if (isOnlyBy(entry)) for (const method of [entry.method].flat()) router[method](`/${path}`, entry.handler)
    else router.all(`/${path}`, entry as RequestHandler)
  }
  return { prefix, router }
}

/** Does not compile while a route of the table lies below none of the prefixes; the error names the route. */
export function mountAll<Prefix extends string>(
  routers: readonly MountedRouter<Prefix>[] &
    Record<Exclude<CoreRoute, `${NoInfer<Prefix>}/${string}`>, 'has no router'>,
): Router {
  const all = Router({ caseSensitive: true })
  for (const { prefix, router } of routers) all.use(prefix, router)
  return all
}

const isOnlyBy = (entry: unknown): entry is { method: Method | Method[]; handler: RequestHandler } =>
  typeof entry === 'object'
