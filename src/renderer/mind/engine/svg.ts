type Attributes = Readonly<Record<string, string | number>>

export function createSvg<K extends keyof SVGElementTagNameMap>(
  tag: K,
  attributes: Attributes = {},
  ...children: (Node | string)[]
): SVGElementTagNameMap[K] {
  const element = document.createElementNS('http://www.w3.org/2000/svg', tag)
  setAttributes(element, attributes)
  element.append(...children)
  return element
}

/** Writes only what differs: the browser lays out anew after any write, also of the same value. */
export function setAttributes(element: Element, attributes: Attributes): void {
  for (const name in attributes) {
    const value = String(attributes[name])
    if (element.getAttribute(name) !== value) element.setAttribute(name, value)
  }
}
