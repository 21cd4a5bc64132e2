import { speakerTime, type Block, type Speaker } from './blocks.ts'

interface RoleDisplay {
  readonly indent: boolean
  readonly showSpeaker: boolean
  readonly showTimestamp: boolean
}

/** What is visible, as plain text. */
export function getVisibleCopyText(blocks: readonly Block[], display: RoleDisplay): string {
  const lines: string[] = []
  let followsBilingual = false
  for (const block of blocks) {
    if (block.kind === 'gap') lines.push('')
    else if (block.isHidden) continue
    else if (block.kind === 'speaker') {
      if (lines.length > 0 && followsBilingual) lines.push('')
      followsBilingual = false
      const line = speakerLine(block, display)
      if (line) lines.push(line)
    } else {
      followsBilingual ||= block.isSeparated
      // Only the ends are trimmed: the blanks between English words stand inside the words.
      const text = block.words
        .map((word) => (word.isHidden ? '' : word.text))
        .join('')
        .trim()
      if (text) lines.push(block.isSeparated && display.indent ? `\u3000\u3000${text}` : text)
    }
  }
  return lines.join('\n')
}

function speakerLine(speaker: Speaker, display: RoleDisplay): string {
  const name = display.showSpeaker ? speaker.text.trim() : ''
  const time = display.showTimestamp ? speakerTime(speaker) : ''
  return name && time ? `${name} [${time}]` : name || time
}
