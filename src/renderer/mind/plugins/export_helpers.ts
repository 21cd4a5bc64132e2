import { mindTreeToMarkdown } from '../data/markdown.ts'
import { MindMapPlugin, type PluginArguments } from '../engine/plugin_manager.ts'
import { renderCappedPng, renderPng } from './map_picture.ts'

export const LARGE_PICTURE_SIZE = 5120

/** Commands that hand the map to the browser's download. */
export class ExportHelpers extends MindMapPlugin {
  constructor(args: PluginArguments) {
    super(args)
    const { mindMap } = this
    mindMap.command.add('export_png', (name) => download(renderPng(mindMap), `${name}.png`))
    mindMap.command.add('export_thumbnail', (name) =>
      download(renderCappedPng(mindMap, LARGE_PICTURE_SIZE), `${name}.png`),
    )
    mindMap.command.add('export_md', (name) => {
      const tree = mindMap.renderer.renderTree
      const text = tree ? mindTreeToMarkdown(tree).toWellFormed() : ''
      download(Promise.resolve(`data:application/octet-stream,${encodeURIComponent(text)}`), `${name}.md`)
    })
  }
}

function download(url: Promise<string>, fileName: string): void {
  url
    .then((href) => Object.assign(document.createElement('a'), { href, download: fileName }).click())
    .catch((error: unknown) => console.error('[mind_map] export failed', error))
}
