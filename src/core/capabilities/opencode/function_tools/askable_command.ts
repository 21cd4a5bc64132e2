const LEADING_CD = /^\s*(?:cd\s+(?:"[^"]*"|'[^']*'|[^\s"'<>|&;]+)\s*(?:&&|;|\n)\s*)*/
const NO_COMMAND =
  /^(?:cd|pushd|popd|export|declare|typeset|local|readonly|unset|if|for|while|until|case|select|function|time)\b/
const FIRST_WORD = /^["'$\w./-]+(?:\s|$)/

/**
 * The agent server asks about the commands that it finds in a shell text. In "> file", which empties the file, it finds
 * none and would run it unasked; so a text that may hold nothing else gets a command that does nothing.
 */
export function toAskableCommand(text: string): string {
  const rest = text.replace(LEADING_CD, '')
  const isAskedAbout = !text.includes('>') || (FIRST_WORD.test(rest) && !NO_COMMAND.test(rest))
  return isAskedAbout ? text : `:\n${text}`
}
