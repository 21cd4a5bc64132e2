import { onDeactivated, onMounted, onUnmounted, ref } from 'vue'
import { delay } from '../../../base/async.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { preloadDictationConfig } from './dictation/dictation_config.ts'
import {
  createVoiceDictationSession,
  type DictationState,
  type DictationStopReason,
} from './dictation/dictation_session.ts'
import { mergeDictationTranscript } from './dictation/transcript.ts'

const SEND_WAIT_MS = 500

/** Speech that is written into the draft as it is spoken. */
export function useDictation({
  draft,
  replaceEnd,
}: {
  readonly draft: () => string
  /** Puts the text in place of the draft's last characters. */
  readonly replaceEnd: (count: number, text: string) => void
}) {
  const status = ref<DictationState>('idle')
  const countdown = ref(0)
  let previous = ''
  /** The draft that the words belong to is gone. */
  let isIgnoring = false

  const session = createVoiceDictationSession({
    onStatus: (state) => (status.value = state),
    onCountdown: (seconds) => (countdown.value = seconds),
    onTranscript({ text }) {
      if (isIgnoring) return
      const change = mergeDictationTranscript(draft(), previous, text)
      previous = text
      if (change) replaceEnd(change.replaced, change.text)
    },
    onPerformance: (report) => shell.logger.info('[mentra-audio] perf', report),
    onError(text, detail) {
      shell.logger.error('[mentra-audio] input failed', text, detail instanceof Error ? errorMessage(detail) : detail)
      DoneMessage.warning(text)
    },
  })
  const isActive = () => status.value !== 'idle' && status.value !== 'error'

  async function start(): Promise<void> {
    previous = ''
    isIgnoring = false
    await session.start()
  }
  const stop = async (reason: DictationStopReason): Promise<void> => {
    if (isActive()) await session.stop(reason)
  }

  onMounted(() => {
    preloadDictationConfig().catch((error: unknown) =>
      shell.logger.warn('[mentra-audio] preload config failed', errorMessage(error)),
    )
  })
  // the user has turned to something else, where nobody should go on listening
  onDeactivated(() => void stop('unmount'))
  onUnmounted(() => void stop('unmount'))

  return {
    status,
    countdown,
    isActive,
    start,
    stop,
    /** Waits a moment for the last words; those that come later are dropped. */
    async stopToSend(): Promise<void> {
      await Promise.race([stop('send'), delay(SEND_WAIT_MS)])
      isIgnoring = true
    },
    /** Another draft takes the place of this one. */
    leave(): void {
      isIgnoring = true
      void stop('manual')
    },
  }
}
