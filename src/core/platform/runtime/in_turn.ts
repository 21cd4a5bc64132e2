/** Work on one thing after the other: what is sent later also arrives later. Each key has a queue of its own. */
export class Turns {
  private readonly last = new Map<string, Promise<unknown>>()

  /** Fulfilled or rejected as `work` is. It must not wait for another turn of the same key. */
  take<T>(key: string, work: () => Promise<T>): Promise<T> {
    const turn = (this.last.get(key) ?? Promise.resolve()).then(work, work)
    this.last.set(key, turn)
    const forget = () => {
      if (this.last.get(key) === turn) this.last.delete(key)
    }
    turn.then(forget, forget)
    return turn
  }
}
