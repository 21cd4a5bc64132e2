import { expect, onTestFinished, test } from 'vitest'
import { cdp } from 'vitest/browser'
import { timeZoneHere } from './event_clock.ts'

const session = cdp() as unknown as { send(method: string, params: object): Promise<unknown> }
const travelTo = (timezoneId: string) => session.send('Emulation.setTimezoneOverride', { timezoneId })

test('a page follows each journey', async () => {
  onTestFinished(() => travelTo('').then(() => undefined))
  const seen: string[] = []
  const places = ['Asia/Shanghai', 'Europe/Berlin', 'Asia/Tokyo', 'America/New_York', 'Asia/Shanghai']
  for (const place of places) {
    await travelTo(place)
    seen.push(timeZoneHere())
  }
  expect(seen).toEqual(places)
})
