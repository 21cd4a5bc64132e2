/** Names of keys as shortcuts are written ("Esc", "Up", "a", "F5"), and what the browser needs to press them. */
interface KeyPress {
  readonly key: string
  readonly code: string
  readonly windowsVirtualKeyCode: number
}

const NAMED: Readonly<Record<string, readonly [key: string, code: string, number: number]>> = {
  enter: ['Enter', 'Enter', 13],
  return: ['Enter', 'Enter', 13],
  tab: ['Tab', 'Tab', 9],
  space: [' ', 'Space', 32],
  backspace: ['Backspace', 'Backspace', 8],
  delete: ['Delete', 'Delete', 46],
  insert: ['Insert', 'Insert', 45],
  escape: ['Escape', 'Escape', 27],
  esc: ['Escape', 'Escape', 27],
  up: ['ArrowUp', 'ArrowUp', 38],
  down: ['ArrowDown', 'ArrowDown', 40],
  left: ['ArrowLeft', 'ArrowLeft', 37],
  right: ['ArrowRight', 'ArrowRight', 39],
  home: ['Home', 'Home', 36],
  end: ['End', 'End', 35],
  pageup: ['PageUp', 'PageUp', 33],
  pagedown: ['PageDown', 'PageDown', 34],
  shift: ['Shift', 'ShiftLeft', 16],
  control: ['Control', 'ControlLeft', 17],
  ctrl: ['Control', 'ControlLeft', 17],
  alt: ['Alt', 'AltLeft', 18],
  meta: ['Meta', 'MetaLeft', 91],
  command: ['Meta', 'MetaLeft', 91],
  cmd: ['Meta', 'MetaLeft', 91],
}

const MODIFIER_BITS: Readonly<Record<string, number>> = {
  alt: 1,
  control: 2,
  ctrl: 2,
  meta: 4,
  command: 4,
  cmd: 4,
  shift: 8,
}

export function keyPress(name: string): KeyPress {
  const lower = name.toLowerCase()
  const named = NAMED[lower] ?? NAMED[lower.replace(/^arrow/, '')]
  if (named) return { key: named[0], code: named[1], windowsVirtualKeyCode: named[2] }
  const functionKey = /^f(\d{1,2})$/.exec(lower)
  if (functionKey) {
    const text = lower.toUpperCase()
    return { key: text, code: text, windowsVirtualKeyCode: 111 + Number(functionKey[1]) }
  }
  const letter = name.slice(0, 1).toUpperCase()
  const code = /[A-Z]/.test(letter) ? `Key${letter}` : /\d/.test(letter) ? `Digit${letter}` : ''
  return { key: name, code, windowsVirtualKeyCode: code ? letter.charCodeAt(0) : 0 }
}

export function modifierBits(names: readonly string[]): number {
  return names.reduce((bits, name) => bits | (MODIFIER_BITS[name.toLowerCase()] ?? 0), 0)
}
