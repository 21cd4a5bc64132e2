/** Keeps the `maxSize` texts that were used last. */
export class LRUCache {
  private readonly maxSize: number
  private readonly entries = new Map<string, string>()

  constructor(maxSize = 100) {
    this.maxSize = maxSize
  }

  static fromJSON(text: string, maxSize?: number): LRUCache {
    const cache = new LRUCache(maxSize)
    for (const [key, value] of Object.entries(JSON.parse(text) as object))
      if (typeof value === 'string') cache.set(key, value)
    return cache
  }

  get(key: string): string | undefined {
    const value = this.entries.get(key)
    if (value !== undefined) this.set(key, value)
    return value
  }

  set(key: string, value: string): void {
    this.entries.delete(key)
    const oldest = this.entries.keys().next()
    if (this.entries.size >= this.maxSize && !oldest.done) this.entries.delete(oldest.value)
    this.entries.set(key, value)
  }

  values(): Iterable<string> {
    return this.entries.values()
  }

  toJSON(): string {
    return JSON.stringify(Object.fromEntries(this.entries))
  }
}
