import { isProfileName, lengthOf, type Screen, SCREENS } from './screens.ts'

// prettier-ignore
const KEYS = [
  'px1872y', 'px1404', 'px120y', 'px110y', 'px106y', 'px108', 'px100', 'px95', 'px93', 'px92', 'px80', 'px79', 'px82',
  'px77y', 'px74', 'px73', 'px70', 'px68', 'px51', 'px50', 'px48', 'px43', 'px42', 'px36', 'px24y', 'px16', 'px2',
  'px3', 'px6', 'px186', 'px88',
] as const

export type DeviceSizeTable = Readonly<Record<(typeof KEYS)[number], number>>

const tableOf = (screen: Screen) =>
  Object.fromEntries(KEYS.map((key) => [key, lengthOf(screen, key)])) as DeviceSizeTable

const DeviceSizeConfig = Object.fromEntries(
  Object.entries(SCREENS).map(([name, screen]) => [name, tableOf(screen)]),
) as Record<keyof typeof SCREENS, DeviceSizeTable>

export const getDeviceSizeConfig = (name = 'K9'): DeviceSizeTable | undefined =>
  isProfileName(name) ? DeviceSizeConfig[name] : undefined

export const findDeviceSizeByWidth = (width: unknown): DeviceSizeTable | undefined =>
  Object.values(DeviceSizeConfig).find(({ px1404 }) => px1404 === width)

export const DeviceTypeResolver = {
  /** The width of the note's page wins over the name of its device. */
  getDeviceType(source?: string, editWidth?: unknown): DeviceSizeTable {
    const named = source ? getDeviceSizeConfig(source) : undefined
    if (named && (!editWidth || named.px1404 === editWidth)) return named
    return findDeviceSizeByWidth(editWidth) ?? named ?? DeviceSizeConfig.K9
  },
}
