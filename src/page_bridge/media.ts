/**
 * Microphone and camera are for the assistant's view of the main window alone. The browser knows only all own pages
 * together, so the rule stands here, before the page's scripts.
 */
export function guardMedia(): void {
  const { mediaDevices } = navigator as { mediaDevices?: MediaDevices }
  // a page under test starts several bridges
  if (!mediaDevices || Object.hasOwn(mediaDevices, 'getUserMedia')) return
  const ask = mediaDevices.getUserMedia.bind(mediaDevices)
  Object.defineProperty(mediaDevices, 'getUserMedia', {
    value: (constraints?: MediaStreamConstraints) =>
      isMentraLocalAppUrl(location.href)
        ? ask(constraints)
        : Promise.reject(new DOMException('Permission denied', 'NotAllowedError')),
  })
}

const isMentraLocalAppUrl = (url: string): boolean =>
  /^file:[^?#]*\/main\.html(\?[^#]*)?#\/layout\/mentra([/?]|$)/i.test(url)
