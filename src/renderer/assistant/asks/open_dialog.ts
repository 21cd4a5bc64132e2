import { type Component, createApp, h } from 'vue'

/** Shows a dialog over the page until it emits `answer`. Undefined when the signal takes it away before that. */
export function openDialog<Answer>(
  dialog: Component,
  props: object,
  signal?: AbortSignal,
): Promise<Answer | undefined> {
  const host = document.body.appendChild(document.createElement('div'))
  return new Promise<Answer | undefined>((resolve) => {
    const app = createApp(() => h(dialog, { ...props, onAnswer: close }))
    function close(answer?: Answer) {
      app.unmount()
      host.remove()
      resolve(answer)
    }
    signal?.addEventListener('abort', () => close(), { once: true })
    app.mount(host)
  })
}
