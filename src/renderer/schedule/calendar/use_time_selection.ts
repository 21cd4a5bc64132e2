import { onMounted, onUnmounted, shallowRef, watch } from 'vue'
import { timeOn } from '../../../base/utils/local_days.ts'
import { chooseDay } from '../calendar_state.ts'
import { createFromGrid, shownItem } from './calendar_edits.ts'
import { DAY_MINUTES, type Stretch } from './time_columns.ts'

const SNAP_MINUTES = 15
const HOUR_MS = 3_600_000

/** Without a minute it is the whole day. */
interface Slot {
  readonly day: string
  readonly minute?: number
}

/** A click on a free place makes an event there; a stretch that is drawn with the pointer is marked, and selects its day. */
export function useTimeSelection() {
  const selected = shallowRef<{ readonly pressed: Slot; readonly last: Slot }>()
  let isPressed = false

  function clear(): void {
    selected.value = undefined
    isPressed = false
  }
  // Before the grid's own listener, which may begin the next one.
  onMounted(() => {
    window.addEventListener('pointerdown', clear, { capture: true })
    // The pointer may be released anywhere.
    window.addEventListener('pointerup', pointerup)
  })
  onUnmounted(() => {
    window.removeEventListener('pointerdown', clear, { capture: true })
    window.removeEventListener('pointerup', pointerup)
  })
  watch(shownItem, (item) => item ?? clear())

  function pointerdown(event: PointerEvent): void {
    const slot = event.button === 0 ? slotAt(event) : undefined
    if (!slot) return
    selected.value = { pressed: slot, last: slot }
    isPressed = true
  }

  function pointermove(event: PointerEvent): void {
    if (!isPressed || !selected.value) return
    const { pressed, last } = selected.value
    const slot = slotAt(event)
    if (!slot || isSame(slot, last) || isWholeDay(slot) !== isWholeDay(pressed)) return
    selected.value = { pressed, last: slot }
  }

  function pointerup({ target }: PointerEvent): void {
    if (!isPressed || !selected.value) return
    isPressed = false
    const { pressed, last } = selected.value
    const isInGrid = target instanceof Element && target.closest('.time-grid')
    if (isSame(pressed, last) && !isInGrid) return clear()
    chooseDay(pressed.day < last.day ? pressed.day : last.day)
    if (!isSame(pressed, last)) return
    const start = startOf(pressed)
    createFromGrid(pressed.day, { start, end: start + HOUR_MS, configTime: !isWholeDay(pressed) })
  }

  /** What of the selection lies on that day: one stretch or none. */
  function selectedOn(day: string): Stretch[] {
    if (!selected.value || isWholeDay(selected.value.pressed)) return []
    const { pressed, last } = selected.value
    const [first, end] = startOf(pressed) < startOf(last) ? [pressed, last] : [last, pressed]
    if (day < first.day || end.day < day) return []
    const from = day === first.day ? (first.minute ?? 0) : 0
    return [{ from, to: day === end.day ? (end.minute ?? 0) + SNAP_MINUTES : DAY_MINUTES }]
  }

  return { selectedOn, selecting: { pointerdown, pointermove, pointercancel: clear } }
}

const isWholeDay = ({ minute }: Slot): boolean => minute === undefined
const isSame = (one: Slot, other: Slot): boolean => one.day === other.day && one.minute === other.minute

function startOf({ day, minute = 0 }: Slot): number {
  return timeOn(day, `${Math.floor(minute / 60)}:${minute % 60}`)
}

/** The free place under the pointer. */
function slotAt({ target, clientY }: PointerEvent): Slot | undefined {
  if (!(target instanceof Element) || target.closest('.item-event, .calendar-more')) return undefined
  const cell = target.closest<HTMLElement>('.calendar-cell, .time-grid__day')
  const day = cell?.dataset['date']
  if (!cell || !day) return undefined
  if (cell.matches('.calendar-cell')) return { day }
  const { top, height } = cell.getBoundingClientRect()
  const minute = ((clientY - top) / height) * DAY_MINUTES
  return { day, minute: Math.max(0, Math.floor(minute / SNAP_MINUTES) * SNAP_MINUTES) }
}
