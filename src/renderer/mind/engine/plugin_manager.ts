import type { MindMap } from './mind_map.ts'

export interface PluginArguments {
  readonly mindMap: MindMap
  readonly pluginOpt?: unknown
}

export class MindMapPlugin {
  readonly mindMap: MindMap

  constructor({ mindMap }: PluginArguments) {
    this.mindMap = mindMap
  }

  /** For what does not end with the engine by itself; its listeners, shortcuts and commands do. */
  beforePluginDestroy(): void {}
}

export type PluginClass = new (args: PluginArguments) => MindMapPlugin

/** The plug-ins of a page. Each exists once, for the engine that was built first, until that one is destroyed. */
export class MindMapPluginManager {
  /** Keyed by the class itself, since a build shortens class names. */
  private readonly options = new Map<PluginClass, unknown>()
  private readonly instances = new Map<PluginClass, MindMapPlugin>()

  usePlugin(plugin: PluginClass, pluginOpt?: unknown): void {
    if (!this.options.has(plugin)) this.options.set(plugin, pluginOpt)
  }

  init(mindMap: MindMap): void {
    for (const [Plugin, pluginOpt] of this.options)
      if (!this.instances.has(Plugin)) this.instances.set(Plugin, new Plugin({ mindMap, pluginOpt }))
  }

  find<T extends MindMapPlugin>(plugin: new (args: PluginArguments) => T): T | undefined {
    const instance = this.instances.get(plugin)
    return instance instanceof plugin ? instance : undefined
  }

  destroy(mindMap: MindMap): void {
    for (const [plugin, instance] of this.instances) {
      if (instance.mindMap !== mindMap) continue
      instance.beforePluginDestroy()
      this.instances.delete(plugin)
    }
  }
}
