import { ref } from 'vue'
import type { HomeWelcomeCard } from '../welcome/home_cards.ts'
import type { useDraft } from './use_draft.ts'

/** The questions of the welcome card that the user has chosen. */
export function useRecommendations(editor: ReturnType<typeof useDraft>, send: () => Promise<void>) {
  const questions = ref<readonly string[]>([])
  const proposed = ref('')
  let card: HomeWelcomeCard | undefined
  /** The draft as it was proposed, while no question has taken it. */
  let untouched: string | undefined

  async function propose(question: string, sendNow = false): Promise<void> {
    proposed.value = question
    editor.setDraftPlainText([card?.command && `/${card.command}`, question].filter(Boolean).join(' '))
    untouched = editor.draft.value
    await editor.focusEnd()
    if (sendNow) await send()
  }

  return {
    questions,
    proposed,
    propose,
    applyCard(chosen: HomeWelcomeCard): void {
      card = chosen
      questions.value = card.questions
      void propose(card.questions[0] ?? '')
    },
    /** The cards speak of other notes now; a draft that the user has changed stays. */
    updateCards(cards: readonly HomeWelcomeCard[]): void {
      const next = cards.find(({ id }) => id === card?.id)
      if (!next) return
      card = next
      questions.value = next.questions
      const question = next.questions.find((one) => one === proposed.value) ?? next.questions[0] ?? ''
      if (question === proposed.value) return
      if (editor.draft.value !== untouched) return void (proposed.value = '')
      const focused = document.activeElement
      // writing takes the focus, perhaps out of another field
      void propose(question).then(() => focused instanceof HTMLElement && focused.focus())
    },
    keepDraft: () => (untouched = undefined),
    clear(): void {
      card = undefined
      questions.value = []
    },
  }
}
