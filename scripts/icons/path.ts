/** Moves and scales the path data of a drawing, so that icons of any grid land sharp on ours. */

interface Command {
  readonly letter: string
  readonly numbers: readonly number[]
}

const ARITY: Readonly<Record<string, number>> = { M: 2, L: 2, H: 1, V: 1, C: 6, S: 4, Q: 4, T: 2, A: 7, Z: 0 }

export interface Bounds {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export function placePath(path: string, scale: number, x: number, y: number): string {
  return parse(path)
    .map(({ letter, numbers }, index) => {
      const absolute = letter === letter.toUpperCase() || index === 0
      const placed = numbers.map((value, at) => {
        const axis = axisOf(letter, at)
        if (axis === 'none') return value
        if (!absolute || axis === 'size') return value * scale
        return value * scale + (axis === 'x' ? x : y)
      })
      return letter + placed.map(short).join(' ').replaceAll(' -', '-')
    })
    .join('')
}

/** The box around a path's line. Curves count by their control points. */
export function pathBounds(path: string): Bounds {
  const xs: number[] = []
  const ys: number[] = []
  let [x, y, startX, startY] = [0, 0, 0, 0]
  for (const [index, { letter, numbers }] of parse(path).entries()) {
    const kind = letter.toUpperCase()
    const relative = letter !== kind && index > 0
    const [fromX, fromY] = [x, y]
    const at = (value: number, from: number) => (relative ? from + value : value)
    if (kind === 'Z') [x, y] = [startX, startY]
    else if (kind === 'H') x = at(numbers[0] ?? 0, x)
    else if (kind === 'V') y = at(numbers[0] ?? 0, y)
    else if (kind === 'A') {
      const [radius = 0, , , , sweep = 0, toX = 0, toY = 0] = numbers
      ;[x, y] = [at(toX, x), at(toY, y)]
      for (const point of crownOf(fromX, fromY, radius, sweep, x, y)) {
        xs.push(point[0])
        ys.push(point[1])
      }
    } else {
      for (let pair = 0; pair < numbers.length; pair += 2) {
        x = at(numbers[pair] ?? 0, fromX)
        y = at(numbers[pair + 1] ?? 0, fromY)
        xs.push(x)
        ys.push(y)
      }
      if (kind === 'M') [startX, startY] = [x, y]
    }
    xs.push(x)
    ys.push(y)
  }
  return { left: Math.min(...xs), top: Math.min(...ys), right: Math.max(...xs), bottom: Math.max(...ys) }
}

/** The middle of a half circle, the only arc that reaches beyond its ends in the set. */
function crownOf(fromX: number, fromY: number, radius: number, sweep: number, x: number, y: number) {
  const chord = Math.hypot(x - fromX, y - fromY)
  if (chord < radius * 1.9) return []
  const side = sweep ? 0.5 : -0.5
  return [[(fromX + x) / 2 + side * (y - fromY), (fromY + y) / 2 - side * (x - fromX)] as const]
}

function axisOf(letter: string, at: number): 'x' | 'y' | 'size' | 'none' {
  const kind = letter.toUpperCase()
  if (kind === 'H') return 'x'
  if (kind === 'V') return 'y'
  if (kind !== 'A') return at % 2 ? 'y' : 'x'
  return (['size', 'size', 'none', 'none', 'none', 'x', 'y'] as const)[at] ?? 'none'
}

function parse(path: string): Command[] {
  const commands: Command[] = []
  for (const [, letter = '', text = ''] of path.matchAll(/([a-zA-Z])([^a-zA-Z]*)/g)) {
    const arity = ARITY[letter.toUpperCase()] ?? 0
    const numbers = read(text, letter.toUpperCase() === 'A')
    if (arity === 0) commands.push({ letter, numbers: [] })
    for (let at = 0; arity > 0 && at < numbers.length; at += arity) {
      const next = at > 0 && letter.toUpperCase() === 'M' ? (letter === 'M' ? 'L' : 'l') : letter
      commands.push({ letter: next, numbers: numbers.slice(at, at + arity) })
    }
  }
  return commands
}

/** In arcs the two flags may stand without a space before the next number ("0 01.5.5"). */
function read(text: string, arc: boolean): number[] {
  const numbers: number[] = []
  let rest = text
  while (rest) {
    const flag = arc && (numbers.length % 7 === 3 || numbers.length % 7 === 4)
    const found = (flag ? /^[\s,]*([01])/ : /^[\s,]*([-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?)/i).exec(rest)
    if (!found) break
    numbers.push(Number(found[1]))
    rest = rest.slice(found[0].length)
  }
  return numbers
}

function short(value: number): string {
  return String(Math.round(value * 100) / 100)
}
