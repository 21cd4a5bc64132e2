import type { CoreAnswer } from '../../base/core_routes.ts'
import { OPEN_MODEL_SCHEDULE_ROUTES, type OpenModelRoute } from '../../base/open_model_routes.ts'

const ROUTES: Readonly<Record<string, OpenModelRoute>> = OPEN_MODEL_SCHEDULE_ROUTES

/** Calls the API for outside tools as a program on this computer does: unsigned, with a JSON body where it may. */
export class OutsideTool {
  private readonly port: () => number

  constructor(port: () => number) {
    this.port = port
  }

  async call<T>(path: string, params: object = {}): Promise<CoreAnswer<T>> {
    const address = `http://127.0.0.1:${this.port()}${path}`
    const response = await (ROUTES[path]?.method === 'GET'
      ? fetch(`${address}?${new URLSearchParams(params as Record<string, string>).toString()}`)
      : fetch(address, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify(params),
        }))
    return (await response.json()) as CoreAnswer<T>
  }

  /** Fails for every answer that is no success. */
  async ask<T>(path: string, params?: object): Promise<T> {
    const { code, msg, data } = await this.call<T>(path, params)
    if (code !== 200) throw new Error(`${path}: ${code} ${msg}`)
    return data as T
  }
}
