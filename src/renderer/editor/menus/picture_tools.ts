/*
 * Adds buttons for turning, cropping and restoring the selected picture and for choosing between
 * free and proportional resizing. A click goes through `act`, which finds the picture and its
 * name; the host then supplies another file, and `replace` points the element at it in one undo
 * step. A cropped picture carries the name of its source in `ORIGIN`, from which the reset finds
 * the way back. `isProportional` is shared by the two toggle buttons and the image plugin.
 */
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
  /** What the picture shows keeps its size on the page; without one the new picture has its own. */
  const replace = (
    image: HTMLImageElement,
    { newPath: src, newObjectName: name }: { newPath: string; newObjectName: string },
    size?: { width: number; height: number },
    origin?: string,
  ) => {
    // The host answers later; by then the picture may have been deleted from the note.
    if (!src || !name || !image.isConnected) return
    // A length of 0 or none gives null, which makes `setAttribs` remove the attribute; 120.4 gives
    // `120`.
    const measure = (length = 0) => (length ? String(Math.round(length)) : null)
    editor.undoManager.transact(() => {
      // Sizes in the style would outweigh the attributes set next.
      editor.dom.setStyles(image, { width: '', height: '' })
      editor.dom.setAttribs(image, { width: measure(size?.width), height: measure(size?.height) })
      editor.dom.setAttribs(image, { src, 'data-mce-src': src, [ID]: name, [ORIGIN]: origin ?? null })
      // page text stores this record in place of the element
      if (profile.kind === 'pageText')
        image.setAttribute('data-data', encodeURIComponent(JSON.stringify({ width: 0, height: 0, ...size, name })))
    })
    editor.nodeChanged()
  }
  // Does nothing unless a picture with a name is selected. A promise that fails is only logged.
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
        const { width, height } = image
        const turned = await host().rorateImage?.(name, image)
        const size = turned?.width && turned.height ? { width: turned.width, height: turned.height } : undefined
        // When the host names no size, a quarter turn is assumed: 300 by 200 becomes 200 by 300.
        if (turned) replace(image, turned, size ?? { width: height, height: width })
      }),
    ],
    jmqimagecrop: [
      'crop',
      'Crop',
      act(async (image, name) => {
        const area = await cropOverlay(editor, image)
        if (!area) return
        // The part that remains keeps its scale on the page: half the width of a picture shown 400
        // wide is shown 200 wide.
        const width = (image.width * area.widthPercent) / 100
        const height = (image.height * area.heightPercent) / 100
        const cropped = await host().cropImage?.(name, image, area)
        // A picture cropped twice keeps its first origin, so the reset leads back to the uncut one
        // and not to the step between.
        if (cropped) replace(image, cropped, { width, height }, image.getAttribute(ORIGIN) ?? name)
      }),
    ],
    jmqimagereset: [
      'reset',
      'Reset crop',
      act(async (image) => {
        const origin = image.getAttribute(ORIGIN)
        const found = origin ? await host().getImagePath?.(origin) : undefined
        if (found) replace(image, { newPath: found.path, newObjectName: found.objectName })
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
          // Only a picture with an `ORIGIN` can be reset; this is judged when the button is set
          // up.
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
          // Sends `NodeChange`, on which both toggle buttons compare their value again, so that
          // one is active and the other not.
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
    // Handed over as a function, so that each call gives the choice of that moment.
    if (plugin) plugin.getProportional = () => isProportional
  })
}
