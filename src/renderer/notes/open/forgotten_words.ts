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
      // the key did not reach the input method, which would have taken a space for its own
      event.preventDefault()
      const before = field.value.slice(0, field.value.lastIndexOf(open))
      const typed = inputType === 'insertLineBreak' ? '\n' : (data ?? '').trim()
      field.value = before + forgotten + lettersOf(open) + typed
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
