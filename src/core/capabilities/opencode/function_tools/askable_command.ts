/** One that does nothing. */
const NO_OP = ':\n'
const LEADING_CD = /^\s*(?:cd\s+(?:"[^"$`\\]*"|'[^']*'|[\w./~-]+)\s*(?:&&|;|\n)\s*)*/
/** Of the shell, or passed over by the server as a change of folder. */
const NO_COMMAND =
  /^(?:cd|chdir|pushd|popd|push-location|set-location|export|declare|typeset|local|readonly|unset|unsetenv|if|for|while|until|case|select|function|time)(?![\w-])/
const FIRST_WORD = /^[\w./-]+(?:\s|$)/

/**
 * The agent server asks about the commands that it finds in a shell text, and runs a text unasked in which it finds none.
 * "> file" empties the file all the same, and "cd $((a))" runs what `a` holds. So a text that may hold no command gets
 * one in front.
 */
export function toAskableCommand(command: string): string {
  const text = fromAskableCommand(command) // the agent copies what stands in its earlier calls
  const rest = text.replace(LEADING_CD, '')
  return FIRST_WORD.test(rest) && !NO_COMMAND.test(rest) ? text : NO_OP + text
}

/** The agent's own text again. */
export const fromAskableCommand = (text: string): string => (text.startsWith(NO_OP) ? text.slice(NO_OP.length) : text)
