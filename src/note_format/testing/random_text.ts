/** Random notes, the same ones for the same seed. */
export class RandomText {
  private state: number

  constructor(seed: number) {
    this.state = seed + 1
  }

  /** A whole number below the limit. */
  below(limit: number): number {
    this.state = (this.state * 48_271) % 2_147_483_647
    return this.state % limit
  }

  pick<T>(values: readonly T[]): T {
    const value = values[this.below(values.length)]
    if (value === undefined) throw new Error('nothing to pick from')
    return value
  }

  /** A text as the writing back gives it. */
  orderly(): string {
    const front = this.below(3) ? '' : '---\nversion:2\nupdateTime:12:30\nempty:\n---\n'
    return (front || 'x\n') + this.lines(() => this.orderlyLine())
  }

  /** Markup in any order, closed or not. */
  wild(): string {
    const front = this.below(4) ? '' : '---\nkey: value\nno colon\n---\n'
    return front + this.lines(() => this.pick(STARTS) + this.many(8, () => this.pick(PIECES)))
  }

  private lines(line: () => string): string {
    return this.many(12, () => `${line()}\n`)
  }

  private many(limit: number, make: () => string): string {
    return Array.from({ length: 1 + this.below(limit) }, make).join('')
  }

  private orderlyLine(): string {
    const indent = '  '.repeat(this.below(4))
    const line = this.pick<() => string>([
      () => this.words(2),
      () => '',
      () => `  ${this.words(1)}  ${this.pick(WORDS)} `,
      () => `${'#'.repeat(1 + this.below(5))} ${this.pick(WORDS)}`,
      () => `${indent}- ${this.words(2)}`,
      () => `${indent}${1 + this.below(12)}. ${this.words(2)}`,
      () => `${indent}-[${this.pick([' ', 'x'])}] ${this.words(1)}`,
      () => '---',
      () => `![image]({"name":"${this.pick(WORDS)} (1).png","width":${this.below(900)}})`.replace(' (1)', ''),
    ])
    return line()
  }

  /** Words with marks within marks, each kind at most once in a chain. */
  private words(depth: number, marks: readonly (readonly [string, string])[] = MARKS): string {
    return Array.from({ length: 1 + this.below(3) }, () => {
      const mark = marks[this.below(marks.length + 2)]
      if (!depth || !mark) return this.pick(WORDS)
      // underlined words stand around coloured ones, since a ">" ends a colour
      const others = marks.filter((other) => other !== mark && !(mark === COLOUR && other === UNDERLINE))
      const inner = this.words(depth - 1, others).replaceAll(mark === COLOUR ? '<b>' : '\0', 'b')
      return mark[0] + inner + mark[1]
    }).join(' ')
  }
}

const UNDERLINE = ['<u>', '</u>'] as const
const COLOUR = ['<{color: red;}', '>'] as const
const MARKS = [['**', '**'], ['*', '*'], ['~~', '~~'], UNDERLINE, COLOUR] as const

const WORDS = ['买', '苹果', 'two', String.raw`C:\notes`, 'a&b', '<b>', '😀', '1,5', String.raw`\n`, '&amp;'] as const
const STARTS = [
  ['', '', '- ', '    - ', '3. ', '## ', '> ', '-[x] ', '[] ', '\t', '  ', '![', '---', '```'],
  ['|', '|a|b|', '|-|:-:|', '|1||', '@@@', '@@@', '@@@{"noteName":"n","createTime":1}'],
].flat()
const PIECES = [
  '* ** *** ~~ <u> </u> <{color:red}x > < { } ` `` [ ] ( ) ! | a 中 😀 \\ \\n &#60; &#38;#62; & " \' @@@ ~ - 1.'.split(
    ' ',
  ),
  '[x](http://a.b/c*d_(e)) https://a.b/c?d=1&e=2 www.a.cn， file:///tmp/a.png [1,2]'.split(' '),
  [' ', '  ', 'b c', '|'],
].flat()
