import { LunarDay, LunarFestival, SolarDay } from 'tyme4ts'

/** One label for each day of a month; festivals go before lunar dates. Empty beyond the converter's range. */
export function lunarLabels(month: string, days: number): string[] {
  const [year = 0, number = 0] = month.split('-').map(Number)
  try {
    const first = SolarDay.fromYmd(year, number, 1)
    // A month may end in another lunar year than it began in.
    const lunarYears = [first, first.next(days - 1)].map((day) => day.getLunarDay().getYear())
    const festivals = new Map(lunarYears.flatMap((lunarYear) => [...festivalsOf(lunarYear)]))
    return lunarDaysFrom(first, days).map((lunarDay, place) => {
      const day = first.next(place)
      return day.getFestival()?.getName() ?? festivals.get(day.toString()) ?? lunarDay
    })
  } catch {
    return Array<string>(days).fill('') // the days are shown without labels
  }
}

/** Counted on from the first: the converter follows sun and moon for each day that it is asked for. */
function lunarDaysFrom(first: SolarDay, days: number): string[] {
  const lunar = first.getLunarDay()
  const names: string[] = []
  let month = lunar.getLunarMonth()
  let before = lunar.getDay() - 1
  while (names.length < days) {
    names.push(...LunarDay.NAMES.slice(before, month.getDayCount()))
    month = month.next(1)
    before = 0
  }
  return names.slice(0, days)
}

const festivalsByYear = new Map<number, ReadonlyMap<string, string>>()

/** The festivals of a lunar year by their days; where two meet, the first one counts. */
function festivalsOf(year: number): ReadonlyMap<string, string> {
  let names = festivalsByYear.get(year)
  if (!names) {
    const all = LunarFestival.NAMES.map((_, index) => LunarFestival.fromIndex(year, index)).filter((one) => !!one)
    names = new Map(all.toReversed().map((one) => [one.getDay().getSolarDay().toString(), one.getName()]))
    festivalsByYear.set(year, names)
  }
  return names
}
