import type { CoreAnswer } from '../../base/core_routes.ts'

/** Calls the API for outside tools as a program on this computer does: unsigned, with a JSON body. */
export class OutsideTool {
  private readonly port: () => number

  constructor(port: () => number) {
    this.port = port
  }

  async call<T>(path: string, params: object = {}): Promise<CoreAnswer<T>> {
    const init = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(params) }
    return (await fetch(`http://127.0.0.1:${this.port()}${path}`, init)).json() as Promise<CoreAnswer<T>>
  }

  /** Fails for every answer that is no success. */
  async ask<T>(path: string, params?: object): Promise<T> {
    const { code, msg, data } = await this.call<T>(path, params)
    if (code !== 200) throw new Error(`${path}: ${code} ${msg}`)
    return data as T
  }
}
