/** Arguments that several tools take. Times are local and written out, since models miscalculate timestamps. */
import { z } from 'zod'

export const text = (description: string) => z.string().trim().min(1).describe(description)

/** A name as it is stored. Models also send the link with which they are to show it. */
export const title = (description: string) =>
  z
    .string()
    .trim()
    .min(1)
    .refine((value) => !value.includes('](strivo://'), '须是纯文本，不能是链接')
    .describe(`${description}，纯文本，不要传 displayTitle`)

export const day = (description: string) =>
  z
    .string()
    .refine((value) => isDayOnly(value) && isTimeText(value), '须为有效日期，格式 YYYY-MM-DD')
    .describe(`${description}，格式 YYYY-MM-DD`)

export const time = (description: string) =>
  z
    .string()
    .refine(isTimeText, '须为有效的本地时间，格式 YYYY-MM-DD HH:mm 或 YYYY-MM-DD')
    .describe(`${description}。本地时间，格式 YYYY-MM-DD HH:mm 或 YYYY-MM-DD`)

export const offset = z.number().int().min(0).optional().describe('继续读取时，传入上一次结果中的 nextOffset')

export const isDayOnly = (value: string): boolean => value.length === 10

export const startOf = (value: string): number =>
  new Date(isDayOnly(value) ? `${value}T00:00` : value.replace(' ', 'T')).getTime()

export const endOf = (value: string): number => startOf(isDayOnly(value) ? `${value} 23:59:59.999` : value)

/** "YYYY-MM-DD HH:mm" in local time. */
export function formatTime(ms: number): string {
  const date = new Date(ms)
  const two = (value: number) => String(value).padStart(2, '0')
  return `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())} ${two(date.getHours())}:${two(date.getMinutes())}`
}

function isTimeText(value: string): boolean {
  if (!/^\d{4}-\d\d-\d\d(?:[ T](?:[01]\d|2[0-3]):[0-5]\d(?::[0-5]\d)?)?$/.test(value)) return false
  // The 30th of February parses, as a day in March.
  return formatTime(startOf(value)).startsWith(value.slice(0, 10))
}
