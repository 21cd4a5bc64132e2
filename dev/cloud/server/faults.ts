/** A fault for the next calls to a path. */
export interface Fault {
  /** The end of the path, as in "jmq/getNoteDetail"; "" for every call. */
  readonly path: string
  /** How many calls it hits; 1 when left out. */
  readonly count?: number
  /** Answers this code without doing anything. */
  readonly code?: number
  /** Answers this HTTP status without doing anything. */
  readonly status?: number
  /** Waits this long first; alone, the call then goes through. */
  readonly delay?: number
  /** In place of a time, for tests in the cloud's own process: waits for this first. */
  readonly until?: Promise<unknown>
  /** Breaks the connection: before doing anything, after half of an answer, or with the change stored. */
  readonly cut?: 'before' | 'middle' | 'after'
  /** Never answers. */
  readonly silent?: boolean
  /** Answers this text in place of the JSON, with the change stored. */
  readonly body?: string
  /** Lays these fields over the answer's `data`; an undefined one is left out. */
  readonly data?: Readonly<Record<string, unknown>>
}

/** The faults that tests and demonstrations ordered. */
export class Faults {
  private waiting: { fault: Fault; left: number }[] = []

  add(fault: Fault): void {
    this.waiting.push({ fault, left: fault.count ?? 1 })
  }

  clear(): void {
    this.waiting = []
  }

  take(path: string): Fault | undefined {
    const hit = this.waiting.find(({ fault }) => path.endsWith(fault.path))
    if (!hit) return undefined
    hit.left--
    if (hit.left <= 0) this.waiting = this.waiting.filter((one) => one !== hit)
    return hit.fault
  }
}
