import { ref } from 'vue'
import type { HomeWelcomeCard } from '../welcome/home_cards.ts'
import type { useDraft } from './use_draft.ts'

/** The questions of the welcome card that the user has chosen. */
export function useRecommendations(editor: ReturnType<typeof useDraft>, send: () => Promise<void>) {
  const questions = ref<readonly string[]>([])
  const proposed = ref('')
  let command = ''

  async function propose(question: string, sendNow = false): Promise<void> {
    proposed.value = question
    editor.setDraftPlainText([command && `/${command}`, question].filter(Boolean).join(' '))
    await editor.focusEnd()
    if (sendNow) await send()
  }

  return {
    questions,
    proposed,
    propose,
    applyCard(card: HomeWelcomeCard): void {
      questions.value = card.questions
      command = card.command ?? ''
      void propose(card.questions[0] ?? '')
    },
    clear: () => (questions.value = []),
  }
}
