/** What a page of the program may run. Every local file shares the pages' origin, so the policy is only one half. */
import { readFile } from 'node:fs/promises'
import { extname } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Served } from './served.ts'

/** Sources by directive. */
export type Policy = Readonly<Partial<Record<`${string}-src` | 'base-uri' | 'form-action', readonly string[]>>>

/** By the page's file name, "*" for every page: sources that it needs besides the usual ones, and directives of its own. */
export type PagePolicies = Readonly<Record<string, Policy>>

const EVERY_PAGE: Policy = {
  'script-src': ["'self'"],
  'object-src': ["'none'"],
  'base-uri': ["'none'"],
  'form-action': ["'none'"],
}

function policyText(...parts: readonly (Policy | undefined)[]): string {
  const directives = new Map<string, readonly string[]>()
  for (const [name, sources = []] of parts.flatMap((part) => Object.entries(part ?? {})))
    directives.set(name, [...(directives.get(name) ?? []), ...sources])
  return [...directives].map(([name, sources]) => [name, ...sources].join(' ')).join('; ')
}

/** A document that lies outside the pages' folder, under no policy but this one. */
export async function readDocument(path: string, policy: Policy): Promise<Served> {
  return served(await readFile(path), policyText(policy))
}

function served(body: Buffer, policy: string): Served {
  return { type: 'text/html; charset=utf-8', body, headers: { 'content-security-policy': policy } }
}

/** The address's path below the pages' folder; undefined when it lies elsewhere. */
export function ownFileName(url: string, pages: string): string | undefined {
  if (!url.startsWith(pages)) return undefined
  const name = url.slice(pages.length).replace(/[?#].*/s, '')
  // the browser has resolved "..", but not one behind an escaped slash
  return /%2f|%5c/i.test(name) ? undefined : name
}

/** A document of the pages' folder with its policy; undefined when there is no such page. */
export async function readPage(name: string, pages: string, policies: PagePolicies): Promise<Served | undefined> {
  if (extname(name) !== '.html') return undefined
  try {
    const body = await readFile(fileURLToPath(pages + name))
    return served(body, policyText(EVERY_PAGE, policies['*'], policies[name]))
  } catch (error) {
    if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return undefined
    throw error
  }
}
