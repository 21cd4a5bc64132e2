import { Router } from 'express'
import { common_router } from './common_router.ts'
import type { MountedRouter } from './core_router.ts'

/** Every router of the core, in the order in which they are asked. A new subject adds its line here. */
const MOUNTED: readonly MountedRouter[] = [common_router]

export const routes = Router({ caseSensitive: true })
for (const { prefix, router } of MOUNTED) routes.use(prefix, router)
