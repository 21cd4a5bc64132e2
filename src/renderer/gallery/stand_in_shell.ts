import { isLinux, isMac, isWin } from '../../base/env.ts'

/** The gallery runs in a plain browser, so its window buttons only log what they would do. */
const flags: Record<string, unknown> = { isLinux, isMac, isWin, cachePath: '', appData: '', isMaximized: () => false }

Object.assign(globalThis, {
  shell: new Proxy(flags, {
    get: (_flags, name: string) => (name in flags ? flags[name] : (...args: unknown[]) => console.info(name, ...args)),
  }),
})
