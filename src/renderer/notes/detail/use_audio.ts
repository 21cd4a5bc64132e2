import { onDeactivated, reactive, type ShallowRef } from 'vue'
import { recordTimeFormat } from '../../../base/utils/time_utils.ts'

/** What a player tells its host. */
export interface AudioEvents {
  play: [seconds: number]
  pause: [seconds: number]
  timeupdate: [ms: number]
  changeaudiotime: [seconds: number]
  prev: [ms: number]
  next: [ms: number]
  error: [text: string]
}

type Report<Event> = (event: Event, position: number) => void
type Emit = Report<'play'> & Report<'pause'> & Report<'timeupdate'>

/** The state of a player, kept in step with its audio element, which takes `listeners`. */
export function useAudio(audio: Readonly<ShallowRef<HTMLAudioElement | null>>, emit: Emit) {
  /** Times in seconds; `maxTime` is 0 while the length is not known. */
  const state = reactive({ playing: false, currentTime: 0, maxTime: 0, speed: '1.0', isDragging: false })

  function play(): void {
    // A pause that overtakes the start rejects it; a file that fails has its own event.
    if (state.maxTime) audio.value?.play().catch(() => undefined)
  }

  let playsOn = false
  /** As soon as the recording is there again. */
  const playOn = () => void (playsOn = true)

  function pause(): void {
    playsOn = false
    audio.value?.pause()
  }

  function moveTo(seconds: number): void {
    state.currentTime = seconds
    if (audio.value) audio.value.currentTime = seconds
  }

  function setSpeed(speed: string): void {
    state.speed = speed
    if (audio.value) audio.value.playbackRate = Number(speed)
  }

  const listeners = {
    emptied: () => Object.assign(state, { playing: false, maxTime: 0 }),
    durationchange() {
      // a recording that has grown was fetched, and whoever listens to it goes on where he was
      if (audio.value && !audio.value.currentTime) audio.value.currentTime = state.currentTime
      const seconds = audio.value?.duration ?? 0
      state.maxTime = Number.isFinite(seconds) && seconds > 0 ? Math.max(1, Math.trunc(seconds)) : 0
      setSpeed(state.speed)
      if (!playsOn || !state.maxTime) return
      playsOn = false
      play()
    },
    play() {
      state.playing = true
      for (const other of document.querySelectorAll('audio')) if (other !== audio.value) other.pause()
      emit('play', state.currentTime)
    },
    pause() {
      state.playing = false
      emit('pause', state.currentTime)
    },
    timeupdate() {
      if (state.isDragging || !state.playing || !audio.value) return
      state.currentTime = audio.value.currentTime
      emit('timeupdate', state.currentTime * 1000)
    },
  }

  onDeactivated(pause)
  return { state, listeners, play, playOn, pause, moveTo, setSpeed }
}

/** "01:05", "1:02:05". */
export const timeText = (seconds: number): string => recordTimeFormat(seconds).replace(/^0(?=\d:.*:)/, '')

/** The time line's background: `ranges`, in milliseconds, painted over a recording of `maxTime` seconds. */
export function markRangesBackground(ranges: readonly { bg: number; ed: number }[], maxTime: number): string {
  const percent = (ms: number) => (Math.min(Math.max(ms / 1000, 0), maxTime) / maxTime) * 100
  const stops = ranges
    .map(({ bg, ed }) => ({ from: percent(bg), to: percent(ed) }))
    .filter(({ from, to }) => to > from)
    .toSorted((a, b) => a.from - b.from)
    .map(({ from, to }) => `transparent ${from}%, var(--accent-soft) ${from}% ${to}%, transparent ${to}%`)
  return stops.length ? `linear-gradient(to right, ${stops.join(', ')})` : 'transparent'
}
