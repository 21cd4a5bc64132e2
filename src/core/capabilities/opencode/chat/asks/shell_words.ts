/**
 * One word of a shell command, without anything that a shell would expand or take for a second command. The backslashes
 * of a Windows path stay what they are between double quotes.
 */
export const SHELL_WORD = /(?:"(?:[^"$`\\\n]|\\(?=[^"$`\\\n]))*"|'[^'\n]*'|[\p{L}\p{N}_./:@%+,=-]+)/u.source

export const unquote = (word = ''): string => word.replace(/^["']|["']$/g, '')
