import { ElMessage, type MessageHandler, type MessageOptions } from 'element-plus'
import type { VNode } from 'vue'
import { useNativeFrame } from '../../base/env.ts'
import { wordsForPeople } from '../../base/error_message.ts'
import { cleanHtml } from './html/clean_html.ts'

type Kind = 'success' | 'warning' | 'info' | 'error'
type Notice = string | Partial<MessageOptions>

const LONG_NOTICE_MS = 8000
/** In the title bar's height, so that no name below it is covered. */
const OFFSET_PX = 4
/** Where the system draws the title bar, tools and names lie at the top. */
const PLACEMENT = useNativeFrame ? 'bottom-right' : 'top'
/** The page's notices, one at a time: each new one closes the one before, unless it is told not to. */
class ResetMessage {
  private shown: MessageHandler | undefined
  private reason = ''

  success(message: Notice, closePrevious = true): void {
    this.show('success', optionsOf(message), closePrevious)
  }

  info(message: Notice, closePrevious = true): void {
    this.show('info', optionsOf(message), closePrevious)
  }

  warning(message: Notice, closePrevious = true): void {
    this.show('warning', { duration: LONG_NOTICE_MS, showClose: true, ...optionsOf(message) }, closePrevious)
  }

  error(notice: Notice | undefined, closePrevious = true): void {
    if (!notice) return
    const message = typeof notice === 'string' ? this.explain(wordsForPeople(notice)) : notice
    if (message !== notice) console.error('[notice]', notice)
    const options = optionsOf(message)
    this.show('error', { duration: LONG_NOTICE_MS, showClose: true, ...options }, closePrevious)
  }

  /** Why something has failed: a caller who says at once that it has would cover the reason, so he gives it too. */
  explainNext(reason: string): void {
    this.reason = reason
    setTimeout(() => (this.reason = ''))
  }

  /** `content` is read as markup, so names from outside are escaped first; a node needs no escaping. */
  html(content: string | VNode, kind: Kind, closePrevious = true): void {
    const options = {
      message: typeof content === 'string' ? cleanHtml(content) : content,
      dangerouslyUseHTMLString: typeof content === 'string',
      customClass: 'ai-html__message',
      center: true,
      duration: 0,
      showClose: true,
    }
    this.show(kind, options, closePrevious)
  }

  close(): void {
    this.shown?.close()
    this.shown = undefined
  }

  private explain(text: string): string {
    if (!this.reason || text.includes(this.reason)) return text
    return `${text.replace(/，请(?:稍后)?重试$/, '')}：${this.reason}`
  }

  private show(type: Kind, options: Partial<MessageOptions>, closePrevious: boolean): void {
    if (closePrevious) this.close()
    if (isAsked(options.message)) return
    this.shown = ElMessage({ offset: OFFSET_PX, placement: PLACEMENT, ...options, type })
  }
}

export const DoneMessage = new ResetMessage()

/** A question at the window's edge says the same already. */
const isAsked = (message: MessageOptions['message']): boolean =>
  typeof message === 'string' &&
  [...document.querySelectorAll('.edge-question__text')].some(({ textContent }) => textContent.includes(message))

const optionsOf = (message: Notice): Partial<MessageOptions> => (typeof message === 'string' ? { message } : message)
