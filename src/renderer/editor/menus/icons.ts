/** Drawings of the editor's menus: 16 px, one line. A name without a drawing is shown as its letters. */
const PATHS: Readonly<Record<string, string>> = {
  bullets: 'M6.5 4h7M6.5 8h7M6.5 12h7M2.9 4h.2M2.9 8h.2M2.9 12h.2',
  numbers: 'M6.5 4h7M6.5 8h7M6.5 12h7M2.3 3.2l1-.7v3.4M2.2 10.6c.2-1.2 2-1.1 1.8 0-.1.7-1.1 1.3-1.8 2.2h1.9',
  task: 'M4 2.5h8A1.5 1.5 0 0 1 13.5 4v8a1.5 1.5 0 0 1-1.5 1.5H4A1.5 1.5 0 0 1 2.5 12V4A1.5 1.5 0 0 1 4 2.5zM5.3 8.2l2 1.9 3.5-4',
  left: 'M2.5 3.5h11M2.5 6.5h7M2.5 9.5h11M2.5 12.5h7',
  center: 'M2.5 3.5h11M4.5 6.5h7M2.5 9.5h11M4.5 12.5h7',
  right: 'M2.5 3.5h11M6.5 6.5h7M2.5 9.5h11M6.5 12.5h7',
  justify: 'M2.5 3.5h11M2.5 6.5h11M2.5 9.5h11M2.5 12.5h11',
  indent: 'M2.5 3.5h11M7.5 6.5h6M7.5 9.5h6M2.5 12.5h11M2.5 6.3L4.7 8 2.5 9.7',
  outdent: 'M2.5 3.5h11M7.5 6.5h6M7.5 9.5h6M2.5 12.5h11M4.7 6.3L2.5 8l2.2 1.7',
  color: 'M4.5 10.5L8 2.5l3.5 8M5.7 7.8h4.6M3 13.5h10',
  marker: 'M9.5 3l3.5 3.5-5 5H4.8l-.3-3.3zM2.5 13.5h11',
  time: 'M8 2.5a5.5 5.5 0 1 0 0 11 5.5 5.5 0 0 0 0-11zM8 5v3.2l2 1.3',
  rule: 'M2.5 8h11M5 4.5h6M5 11.5h6',
  image:
    'M3.5 3.5h9a1 1 0 0 1 1 1v7a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1v-7a1 1 0 0 1 1-1zM2.8 11.5l3.3-3.2 2.6 2.4 1.7-1.6 2.9 2.6M10.3 6.2h.1',
  clear: 'M3.5 3h9M8 3v5M6.5 13l1-3.2M10.5 10l3 3M13.5 10l-3 3',
  painter: 'M3 2.5h8v3.5H3zM11 4h2.5v3.5H7.5v2M6.5 9.5h2v4h-2z',
  cut: 'M5.8 10.3L12 2.5M10.2 10.3L4 2.5M4.5 13.5a2 2 0 1 0 0-4 2 2 0 0 0 0 4zM11.5 13.5a2 2 0 1 0 0-4 2 2 0 0 0 0 4z',
  copy: 'M6.5 5.5h6a1 1 0 0 1 1 1v6a1 1 0 0 1-1 1h-6a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1zM3.5 10.5a1 1 0 0 1-1-1v-6a1 1 0 0 1 1-1h6a1 1 0 0 1 1 1',
  remove: 'M2.5 4.5h11M6.5 4.5v-2h3v2M4 4.5l.6 8a1 1 0 0 0 1 1h4.8a1 1 0 0 0 1-1l.6-8',
  bold: 'M5 3h3.6a2.4 2.4 0 0 1 0 4.8H5zM5 7.8h4.2a2.6 2.6 0 0 1 0 5.2H5z',
  italic: 'M7 3h4.5M4.5 13H9M9.5 3l-3 10',
  underline: 'M4.5 2.5v5a3.5 3.5 0 0 0 7 0v-5M4 13.5h8',
  strike:
    'M2.5 8h11M11 5c-.3-1.5-1.5-2.2-3-2.2-1.7 0-3 .8-3 2.2 0 1.2.8 2 2 3M5 11c.3 1.5 1.5 2.2 3 2.2 1.7 0 3-.8 3-2.2 0-.7-.2-1.3-.7-1.8',
  table: 'M3.5 3h9a1 1 0 0 1 1 1v8a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1zM2.5 6.5h11M2.5 9.8h11M8 6.5V13',
  check: 'M3.5 8.3l3 2.9 6-6.6',
  rotate: 'M12.8 6A5.2 5.2 0 1 0 13.2 9M13 2.8V6H9.8',
  crop: 'M4.5 1.5v10h10M1.5 4.5h10v10',
  reset: 'M3.2 6A5.2 5.2 0 1 1 2.8 9M3 2.8V6h3.2',
  free: 'M2.5 6V2.5H6M10 13.5h3.5V10M2.8 2.8l10.4 10.4',
  proportional: 'M3 4.5h10v7H3zM5.5 9V7M10.5 9V7M8 7.3h.1M8 8.8h.1',
  grip: 'M6 4h.1M10 4h.1M6 8h.1M10 8h.1M6 12h.1M10 12h.1',
  close: 'M4 4l8 8M12 4l-8 8',
  up: 'M4 9.8L8 6l4 3.8',
  down: 'M4 6.2L8 10l4-3.8',
  folder: 'M2.5 4.5a1 1 0 0 1 1-1h3l1.5 1.5h4.5a1 1 0 0 1 1 1v5.5a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1z',
  link: 'M6.7 9.3l2.6-2.6M7.5 4.7l1.2-1.2a2.7 2.7 0 0 1 3.8 3.8l-1.2 1.2M8.5 11.3l-1.2 1.2a2.7 2.7 0 0 1-3.8-3.8l1.2-1.2',
}

/**
 * Gives the drawing as markup, for callers that need a string, such as the editor's icon registry.
 * The parameter's type admits any string; a name that is not in `PATHS` gives an `svg` with an
 * empty path and no error.
 */
export function iconSvg(name: keyof typeof PATHS): string {
  // `currentColor` makes the lines take the text colour of the element around them.
  return `<svg width="16" height="16" viewBox="0 0 16 16" fill="none" stroke="currentColor" stroke-width="1.25" stroke-linecap="round" stroke-linejoin="round"><path d="${PATHS[name] ?? ''}"/></svg>`
}

/**
 * Makes an icon in one of three ways, tried in this order: `ink:` or `face:` with a colour gives a
 * sample letter, a name in `PATHS` gives its drawing, and another name is written out as text. The
 * holder is hidden from screen readers, so the button around it needs a text or label of its own.
 */
export function menuIcon(name: string): HTMLElement {
  const holder = document.createElement('i')
  holder.className = 'note-menu__icon'
  holder.ariaHidden = 'true'
  const path = PATHS[name]
  // `ink:red` gives the kind `ink` and the colour `red`, for a red A; `face:red` gives an A on
  // red. Where the pattern does not match, the empty array leaves `kind` undefined and the next
  // branches decide.
  const [, kind, color = ''] = /^(ink|face):(.*)$/.exec(name) ?? []
  if (kind) {
    holder.classList.add('is-color')
    if (kind === 'ink') holder.style.color = color
    else holder.style.background = color
    holder.textContent = 'A'
  } else if (path) holder.innerHTML = iconSvg(name)
  else holder.textContent = name
  return holder
}

/**
 * The button shows no text, so `label` serves both as its tooltip and as its accessible name. It
 * is used as given: a caller that wants it translated has to do that first.
 */
export function iconButton(name: string, label: string, act: () => void): HTMLButtonElement {
  const button = document.createElement('button')
  button.type = 'button'
  button.className = 'note-tool'
  button.title = label
  button.ariaLabel = label
  button.append(menuIcon(name))
  // The selection in the text is what the button acts on.
  button.addEventListener('mousedown', (event) => event.preventDefault())
  // Browsers also send a click for Enter and Space on a focused button, so the keyboard needs no
  // listener here.
  button.addEventListener('click', act)
  return button
}
