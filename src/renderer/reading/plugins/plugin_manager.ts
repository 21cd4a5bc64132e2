import type { ChapterRenderer } from '../chapter_renderer.ts'
import { startEpub } from './epub.ts'
import { startTxt } from './txt.ts'

/** Reads the book and fills in the renderer's options; calls `initTotalSize` when the book can be shown. */
type StartPlugin = (renderer: ChapterRenderer) => void | Promise<void>

/** The kinds of book that can be read, by the names that the host gives. */
class PluginManager {
  private readonly plugins = new Map<string, StartPlugin>()

  add(name: string, start: StartPlugin): void {
    this.plugins.set(name, start)
  }

  init(names: readonly string[], renderer: ChapterRenderer): void {
    for (const name of names) void this.start(name, renderer)
  }

  private async start(name: string, renderer: ChapterRenderer): Promise<void> {
    try {
      const start = this.plugins.get(name)
      if (!start) throw new Error('there is no such plugin')
      await start(renderer)
    } catch (error) {
      console.error(`plugin ${name} load failed!`, error)
      renderer.emit('bookfailed', error)
    }
  }
}

export const pluginManager = new PluginManager()
pluginManager.add('txt', startTxt)
pluginManager.add('epub', startEpub)
