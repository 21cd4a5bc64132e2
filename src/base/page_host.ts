/**
 * What a bridge script gets as `host`: the only way from a page to the main process. It never reaches the page
 * itself; a bridge publishes frozen objects made from it.
 */
export interface PageHost {
  /** Asks the main process; fails with the message of its error. */
  invoke<T = unknown>(channel: string, ...args: unknown[]): Promise<T>
  /** Tells the main process; there is no answer. */
  send(channel: string, ...args: unknown[]): void
  /**
   * Asks and stands still until the answer is there. The handler must not need this page meanwhile. Page storage is to
   * be relied on only after the first answer.
   */
  sendSync<T = unknown>(channel: string, ...args: unknown[]): T
  /** Listens to messages from the main process; the returned function ends it. */
  on(channel: string, listener: (...args: unknown[]) => void): () => void
  /** The path of a file that the user dropped or picked; "" when it has none. */
  pathForFile(file: File): string
  /** Puts a frozen object under `name` into the page. */
  publish(name: string, value: object): void
}
