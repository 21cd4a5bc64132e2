/**
 * An input method forgets a word that is begun before a busy page has moved the focus to `field`. The browser keeps its
 * letters open, so the next key would take their place. They stay, as they were typed.
 */
export function keepForgottenWords(field: HTMLTextAreaElement): void {
  /** What is being composed. */
  let open = ''
  let forgotten = ''
  let place = 0
  let pressed = ''
  const restore = () => {
    if (forgotten) {
      const caret = field.selectionEnd + forgotten.length
      field.setRangeText(forgotten, place, place)
      field.setSelectionRange(caret, caret)
    }
    open = forgotten = ''
  }
  /** With a key that did not reach the input method, where a space ends the word; or with the word as it gave it up. */
  const wordWith = (typed: string) => {
    if (typed.length === 1 && typed <= '~') return forgotten + lettersOf(open) + typed.replace(' ', '')
    return (lettersOf(typed).startsWith(forgotten) ? '' : forgotten) + typed
  }
  field.addEventListener('keydown', ({ code }) => (pressed = code))
  field.addEventListener('compositionend', restore)
  field.addEventListener('beforeinput', (event) => {
    const { inputType, data } = event
    if (inputType === 'insertCompositionText') {
      if (open && isNewWord(open, data ?? '', pressed)) {
        place = field.selectionEnd - open.length
        forgotten += lettersOf(open)
      }
      open = data ?? ''
    } else if (open && !event.isComposing) {
      event.preventDefault()
      const before = field.value.slice(0, field.value.lastIndexOf(open))
      field.value = before + wordWith(inputType === 'insertLineBreak' ? '\n' : (data ?? ''))
      open = forgotten = ''
      field.dispatchEvent(new CompositionEvent('compositionend'))
      field.dispatchEvent(new InputEvent('input'))
    }
  })
}

/** Only a new word has a single letter where another one stood, or several. */
function isNewWord(open: string, data: string, pressed: string): boolean {
  if (!/^[a-z]$/i.test(data)) return false
  return !open.startsWith(data) || (open.length > 1 && pressed !== 'Backspace')
}

/** Input methods set syllables apart. */
const lettersOf = (word: string): string => word.replace(/\s/g, '')
