/** Stored names and summaries hold "<" as "&lt;". Whatever shows them as text, or compares them with one, decodes. */
export const decodeName = (stored: string | undefined): string => (stored ?? '').replaceAll('&lt;', '<')
