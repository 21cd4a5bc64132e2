import { onScopeDispose, ref } from 'vue'
import { startOfDay } from '../../base/utils/local_days.ts'

const LOOK_MS = 30_000

const today = ref(startOfDay(Date.now()))

/** The window stays open for days: what it calls today is drawn anew after midnight, as long as the caller lives. */
export function followDays(): void {
  const look = () => (today.value = startOfDay(Date.now()))
  look()
  const timer = setInterval(look, LOOK_MS)
  onScopeDispose(() => clearInterval(timer))
}

/** Whoever draws with this time draws again on another day. */
export const currentTime = (): number => Math.max(today.value, Date.now())
