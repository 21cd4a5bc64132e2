/** All measures are given for this page and carried over to the others. */
const BASE = { width: 1404, height: 1872 } as const

export interface Screen {
  readonly width: number
  readonly height: number
}

const K9 = { width: 1920, height: 2560 }
const K6 = { width: 1440, height: 1920 }

/** The page of each notebook model in its own pixels. */
export const SCREENS = {
  K9,
  K6,
  SW1020_HDPI: { ...BASE },
  SW1200_XHDPI: { width: 2400, height: 3200 },
  SW1275_HDPI: { width: 1650, height: 2200 },
  SW700_XHDPI: { ...BASE },
  SW730_MDPI: { width: 825, height: 1200 },
  SW785_XHDPI: K6,
  SW930_XHDPI: { width: 1860, height: 2480 },
  SW960_HDPI: { width: 1200, height: 1600 },
  SW960_XHDPI: K9,
} as const satisfies Record<string, Screen>

export type ProfileName = keyof typeof SCREENS

export const isProfileName = (name: unknown): name is ProfileName =>
  typeof name === 'string' && Object.hasOwn(SCREENS, name)

export const scaleX = (screen: Screen, length: number): number => (length / BASE.width) * screen.width

/** The value of a key such as "px36" (across) or "px120y" (down), to the hundredth. */
export function lengthOf(screen: Screen, key: string): number {
  const length = Number.parseInt(key.slice(2), 10)
  const exact = key.endsWith('y') ? (length / BASE.height) * screen.height : scaleX(screen, length)
  return Math.round(exact * 100) / 100
}
