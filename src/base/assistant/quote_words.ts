const INNER_MARKS: Readonly<Record<string, string>> = { '“': '‘', '”': '’', '「': '『', '」': '』' }

/** Words that the model or a stranger has chosen, in a question of ours: they can neither end the quotation nor the line. */
export const quoteWords = (words: string, [open = '', close = '']: '“”' | '「」'): string =>
  open +
  words
    .replace(/\s+/g, ' ')
    .replace(/[“”「」]/g, (mark) => ([open, close].includes(mark) ? (INNER_MARKS[mark] ?? '') : mark)) +
  close
