import { hostOf } from '../plugins/host.ts'
import type { EditorProfile } from '../profiles/profile.ts'
import type { NoteEditor } from '../types.ts'
import { cropOverlay } from './crop_overlay.ts'
import { iconSvg } from './icons.ts'

const ID = 'data-mce-jmq-id'
/** The picture from which a cropped one was cut. */
const ORIGIN = 'data-base-id'

interface ImagePlugin {
  getProportional?: () => boolean
}

/** What can be done with a selected picture. The host changes the file, the note then shows the new one. */
export function setupPictureTools(editor: NoteEditor, profile: EditorProfile): void {
  let isProportional = true
  const selected = () => {
    const node = editor.selection.getNode()
    return node.nodeName === 'IMG' ? (node as HTMLImageElement) : undefined
  }
  const replace = (image: HTMLImageElement, src: string, name: string, origin?: string) => {
    if (!src || !name || !image.isConnected) return
    editor.undoManager.transact(() => {
      // Its old measures belong to another shape.
      for (const attribute of ['width', 'height']) image.removeAttribute(attribute)
      editor.dom.setStyles(image, { width: '', height: '' })
      editor.dom.setAttribs(image, { src, 'data-mce-src': src, [ID]: name, [ORIGIN]: origin ?? null })
    })
    editor.nodeChanged()
  }
  const act = (work: (image: HTMLImageElement, name: string) => Promise<void>) => () => {
    const image = selected()
    const name = image?.getAttribute(ID)
    if (image && name)
      work(image, name).catch((error: unknown) => console.error('[editor] a picture was not changed', error))
  }
  const host = () => hostOf(profile)

  const actions = {
    jmqimagerotate: [
      'rotate',
      'Rotate',
      act(async (image, name) => {
        const turned = await host().rorateImage?.(name, image)
        if (turned) replace(image, turned.newPath, turned.newObjectName)
      }),
    ],
    jmqimagecrop: [
      'crop',
      'Crop',
      act(async (image, name) => {
        const area = await cropOverlay(editor, image)
        const cropped = area && (await host().cropImage?.(name, image, area))
        const origin = image.getAttribute(ORIGIN) ?? name
        if (cropped) replace(image, cropped.newPath, cropped.newObjectName, origin)
      }),
    ],
    jmqimagereset: [
      'reset',
      'Reset crop',
      act(async (image) => {
        const origin = image.getAttribute(ORIGIN)
        const found = origin ? await host().getImagePath?.(origin) : undefined
        if (found) replace(image, found.path, found.objectName)
      }),
    ],
  } as const
  editor.on('PreInit', () => {
    const { registry } = editor.ui
    for (const [name, [drawing, tooltip, onAction]] of Object.entries(actions)) {
      registry.addIcon(name, iconSvg(drawing))
      registry.addButton(name, {
        icon: name,
        tooltip,
        onAction,
        onSetup: (api) => {
          if (name === 'jmqimagereset') api.setEnabled(selected()?.hasAttribute(ORIGIN) === true)
          return () => {}
        },
      })
    }
    for (const [name, drawing, tooltip, value] of [
      ['jmqimageresizeauto', 'free', 'Free scale', false],
      ['jmqimageresizeproportionalc', 'proportional', 'Proportional scale', true],
    ] as const) {
      registry.addIcon(name, iconSvg(drawing))
      registry.addToggleButton(name, {
        icon: name,
        tooltip,
        onAction: () => {
          isProportional = value
          editor.nodeChanged()
        },
        onSetup: (api) => {
          const show = () => api.setActive(isProportional === value)
          show()
          editor.on('NodeChange', show)
          return () => editor.off('NodeChange', show)
        },
      })
    }
  })
  editor.on('init', () => {
    const plugin = editor.plugins['image'] as ImagePlugin | undefined
    if (plugin) plugin.getProportional = () => isProportional
  })
}
