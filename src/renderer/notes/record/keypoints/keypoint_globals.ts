const MINUTE_MS = 60_000
const TICK_MS = 1000

const nowInSeconds = () => Math.floor(Date.now() / 1000)

/** What all renderers of a page share. There is one countdown to the next key points: starting it ends the former one. */
export const KeypointGlobals = {
  /** Begins the name of every class that a renderer writes. Stored key points hold these names. */
  signClass: 'ai_realtime_keypoint',
  /** When the last task came, in seconds since the epoch. */
  createTime: nowInSeconds(),
  timer: {
    timer: undefined as number | undefined,
    interval: 300,
    createTime: undefined as number | undefined,
  },

  updateCreateTime(): void {
    KeypointGlobals.createTime = nowInSeconds()
  },

  /** Counts down the minutes until `createTime` plus `interval`, which is in seconds. The last number shown is 1. */
  intervalUpdateTask(interval: number, createTime: number, show: (minutes: number) => void): void {
    KeypointGlobals.clearIntervalUpdateTask()
    let shown = 0
    const update = () => {
      const minutes = Math.max(1, Math.ceil(((createTime + interval) * 1000 - Date.now()) / MINUTE_MS))
      if (minutes !== shown) show(minutes)
      shown = minutes
    }
    update()
    KeypointGlobals.timer = { timer: window.setInterval(update, TICK_MS), interval, createTime }
  },

  clearIntervalUpdateTask(): void {
    const { timer } = KeypointGlobals
    window.clearInterval(timer.timer)
    KeypointGlobals.timer = { ...timer, timer: undefined, createTime: undefined }
  },

  isCountingDown: (): boolean => KeypointGlobals.timer.timer !== undefined,
}

/** "01:02:05" */
export function formatKeypointTime(seconds: number): string {
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  return parts.map((part) => String(part).padStart(2, '0')).join(':')
}
