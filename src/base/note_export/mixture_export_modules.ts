/** What of a page note an export takes. */
const MIXTURE_EXPORT_MODULES = ['page', 'audio'] as const
export type MixtureExportModule = (typeof MIXTURE_EXPORT_MODULES)[number]

/** A stored or requested choice; what cannot be read means the pages. */
export function parseMixtureExportModules(value: unknown): MixtureExportModule[] {
  const text = (typeof value === 'string' ? value : value ? JSON.stringify(value) : '').trim()
  if (text === 'audio') return ['audio']
  try {
    const chosen: unknown = JSON.parse(text)
    return Array.isArray(chosen) ? inOrder(chosen) : ['page']
  } catch {
    return ['page']
  }
}

export const serializeMixtureExportModules = (list: readonly string[]): string => JSON.stringify(inOrder(list))

const inOrder = (list: readonly unknown[]) => MIXTURE_EXPORT_MODULES.filter((name) => list.includes(name))
