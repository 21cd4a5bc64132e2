/** Keeps the display from sleeping until the signal comes. A page that is out of sight cannot, and asks again later. */
export function keepDisplayOn(signal: AbortSignal): void {
  let lock: WakeLockSentinel | undefined
  const ask = async () => {
    if (document.visibilityState !== 'visible' || signal.aborted) return
    lock = await navigator.wakeLock.request('screen')
    if (signal.aborted) await lock.release()
  }
  const keep = () => {
    ask().catch((error: unknown) => shell.logger.warn('[mirror] the display may go to sleep', error))
  }
  keep()
  document.addEventListener('visibilitychange', keep, { signal })
  signal.addEventListener('abort', () => void lock?.release())
}
