import { markdownToMindTree } from '../data/markdown.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'

export class MarkdownImport extends MindMapPlugin {
  constructor(args: PluginArguments) {
    super(args)
    this.mindMap.command.add('import_md', (markdown, done) => this.load(markdown, '', done))
    this.mindMap.command.add('import_md_no_change', (markdown, done) => this.load(markdown, 'first', done))
  }

  /** A text without headings and lists leaves the map as it is. */
  private load(markdown: string, mode: string, done?: () => void): void {
    const tree = markdownToMindTree(markdown)
    if (tree) this.mindMap.setData(tree, mode)
    done?.()
  }
}
