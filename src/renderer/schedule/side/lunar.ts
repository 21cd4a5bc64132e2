import { SolarDay } from 'tyme4ts'

/** The day's festival, else its lunar festival, else its lunar day; empty beyond the converter's range. */
export function lunarLabel(day: string): string {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number)
  try {
    const solar = SolarDay.fromYmd(year, month, date)
    const lunar = solar.getLunarDay()
    return (solar.getFestival() ?? lunar.getFestival() ?? lunar).getName()
  } catch {
    return '' // the day is shown without a label
  }
}
