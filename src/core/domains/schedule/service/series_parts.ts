import { createHash, randomUUID } from 'node:crypto'

/** First the 60 bits that all parts of a series share, with the version 8 that nobody else gives between them. */
const PART = /^([\da-f]{8})-([\da-f]{4})-8([\da-f]{3})-/

/**
 * A new uuid for a further part of a series that is cut. All devices and the cloud keep the uuid, so it can tell which
 * records were one series; other members would not survive there.
 */
export function partUuid(uuid: string): string {
  const shared = sharedPart(uuid)
  const own = randomUUID().slice('00000000-0000-4000'.length)
  return `${shared.slice(0, 8)}-${shared.slice(8, 12)}-8${shared.slice(12)}${own}`
}

export const wereOneSeries = (uuid: string, other: string): boolean => sharedPart(uuid) === sharedPart(other)

const sharedPart = (uuid: string): string =>
  PART.exec(uuid)?.slice(1).join('') ?? createHash('sha256').update(uuid).digest('hex').slice(0, 15)
