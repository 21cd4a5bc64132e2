/** The JSON text of all values of a log line; errors with their stack, repeated objects as "[Circular]". */
export function serializeLogParams(values: readonly unknown[]): string {
  const seen = new WeakSet<object>()
  try {
    return JSON.stringify(values, (_key, value: unknown) => {
      const plain = value instanceof Error ? { name: value.name, message: value.message, stack: value.stack } : value
      if (typeof value !== 'object' || value === null) return plain
      if (seen.has(value)) return '[Circular]'
      seen.add(value)
      return plain
    })
  } catch {
    return values.map(plainText).join(' ')
  }
}

function plainText(value: unknown): string {
  try {
    return value instanceof Error ? `${value.name}: ${value.message}\n${value.stack ?? ''}` : String(value)
  } catch {
    return '[Unserializable]'
  }
}
