/*
 * Keeps the SVG group of one node in step with its layout and state. Each update sets the class
 * and position, then compares the content object and a key for the buttons with those of the last
 * update to decide what to rebuild. The buttons live in a group of their own, so hovering does not
 * touch the content. pictureOf draws the same content without any of this state.
 */
import type { DrawnNode } from './drawn_node.ts'
import { createAddButton, createExpandButton, expandLabel } from './node_buttons.ts'
import { lineMiddle, type NodeContent } from './node_content.ts'
import { type ConstructionOptions, MindMapOptions } from './options.ts'
import { createSvg, setAttributes } from './svg.ts'

interface NodeState {
  readonly isHovered: boolean
  readonly isOnlyActive: boolean
  readonly isDragged: boolean
}

/** The SVG of one node. Each part is built again only when it has changed. */
export class NodeElement {
  readonly group = createSvg('g')
  private readonly buttons = createSvg('g')
  private content: NodeContent | undefined
  private buttonsKey = ''

  /** The node alone, at (0, 0) and without buttons. */
  static pictureOf({ content, level }: DrawnNode, opt: ConstructionOptions): SVGGElement {
    const parts = content ? createContent(content, !!opt.isUseLeft, false) : []
    return createSvg('g', { class: `qtx-level-${level}` }, ...parts)
  }

  update(node: DrawnNode, state: NodeState, opt: ConstructionOptions): void {
    const active = opt.deviceType === 'electron' ? ' active-electron' : ' active'
    setAttributes(this.group, {
      class: `qtx-node qtx-level-${node.level}${node.data.isActive ? active : ''}${state.isDragged ? ' qtx-dragged' : ''}`,
      'data-uid': node.uid,
      transform: `translate(${node.left} ${node.top})`,
    })
    // Compared by identity. The draft is looked at only here, so starting or ending an edit must
    // bring a new content object for the drawn text to hide or return.
    if (node.content && node.content !== this.content) {
      this.content = node.content
      const parts = createContent(node.content, !!opt.isUseLeft, node.draftText !== undefined)
      // replaceChildren drops whatever it is not given, so the buttons are passed again, last, to
      // lie above the content.
      this.group.replaceChildren(...parts, this.buttons)
    }
    this.updateButtons(node, state, opt)
  }

  private updateButtons(node: DrawnNode, state: NodeState, opt: ConstructionOptions): void {
    const onlyWhileFolded = opt.deviceType === 'eink' || opt.deviceType === 'web'
    const isOffered = !onlyWhileFolded && (state.isHovered || state.isOnlyActive)
    // A folded node keeps its button on every device, as the way to open it again.
    const canFold = !!node.nodeData.children?.length && (!node.isExpanded || isOffered)
    const canAdd = state.isOnlyActive && !opt.readonly && !node.isGeneralization
    const label = canFold ? expandLabel(node.nodeData) : ''
    // Holds what the buttons are drawn from, such as "true,false,12,140,36"; the size counts
    // because it places them. Anything new that affects them must be added here.
    const key = canFold || canAdd ? [canFold, canAdd, label, node.width, node.height].join() : ''
    if (key === this.buttonsKey) return
    this.buttonsKey = key
    const side = opt.isUseLeft ? -1 : 1
    setAttributes(this.buttons, { transform: `translate(${opt.isUseLeft ? 0 : node.width} ${node.height / 2})` })
    // With a fold button the offset is 36 and the add button's centre lies at 66. Their click
    // targets then just meet: 25 + 20 and 66 - 21 are both 45.
    this.buttons.replaceChildren(
      ...(canAdd ? [createAddButton(canFold ? MindMapOptions.expandBtnSize - 4 : 0, side)] : []),
      ...(canFold ? [createExpandButton(label, side)] : []),
    )
  }
}

function createContent(content: NodeContent, isRightToLeft: boolean, isEdited: boolean): SVGElement[] {
  const { width, height, image, text } = content
  const { style, url } = content.source
  const frame = { width, height, rx: style.borderRadius }
  const parts: SVGElement[] = [createSvg('rect', { class: 'qtx-shape', ...frame })]
  if (image)
    parts.push(createSvg('image', { href: url, x: image.left, y: image.top, width: image.width, height: image.height }))
  if (text && !isEdited) {
    // Text with direction rtl starts at its right end, so x is the right edge of the box.
    const x = isRightToLeft ? text.left + text.width : text.left
    const lines = text.lines.map((line, index) =>
      createSvg('text', { x, y: text.top + lineMiddle(style, index) }, line),
    )
    parts.push(createSvg('g', { class: 'qtx-text', direction: isRightToLeft ? 'rtl' : 'ltr' }, ...lines))
  }
  // Drawn last, so it covers the shape, picture and text.
  return [...parts, createSvg('rect', { class: 'qtx-hover-node', ...frame })]
}
