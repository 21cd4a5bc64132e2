import { expect, test } from 'vitest'
import { DeviceTypeResolver, getDeviceSizeConfig } from './size_tables.ts'
import { getDeviceValuesConfig } from './value_tables.ts'

test.each([
  ['K9', undefined, 1920],
  ['K9', 1440, 1440],
  ['K6', 1000, 1440],
  ['K7', 1404, 1404],
  ['', 825, 825],
  ['constructor', '1440', 1920],
])('the note of %s, %s wide, has the measures of the page %d', (source, editWidth, width) => {
  expect(DeviceTypeResolver.getDeviceType(source, editWidth).px1404).toBe(width)
})

test('sizes follow from the page, each axis by itself', () => {
  expect(getDeviceSizeConfig()).toMatchObject({ px120y: 164.1, px108: 147.69, px36: 49.23, px1872y: 2560 })
  expect(getDeviceSizeConfig('SW730_MDPI')).toMatchObject({ px108: 63.46, px110y: 70.51 })
  expect(getDeviceSizeConfig('K7')).toBeUndefined()
})

test.each([
  ['K9', { px34: 46.5, px1405y: 1921.37, px1405: undefined, sp1: '0.94sp', sp26: '24.44sp' }],
  ['K6', { px1440: 1476.92, px1920y: 1969.23, sp48: '36.97sp' }],
  ['SW1200_XHDPI', { sp24: '28.21sp', sp97: '114.00sp' }],
  ['SW1275_HDPI', { px1650: 1939.1, px1651: undefined, px1793y: 2107.16 }],
  ['SW730_MDPI', { px1: 0.59, px1y: 0.64, sp36: '25.85sp' }],
  ['SW960_HDPI', { px1170: 1000, sp100: '94.02sp' }],
])('the dimensions of %s', (name, entries) => {
  const { dimen } = getDeviceValuesConfig(name)
  expect(Object.keys(entries).map((key) => dimen[key])).toEqual(Object.values(entries))
})

test('halves of text sizes are rounded as in the tables of the notebook', () => {
  const { dimen } = getDeviceValuesConfig('SW700_XHDPI')
  const halves = Array.from({ length: 25 }, (_none, step) => 4 * step + 2)
  const down = halves.filter((size) => Number.parseFloat(String(dimen[`sp${size}`])) < (size * 11) / 16)
  expect(down).toEqual([14, 22, 30, 38, 46, 54, 58, 62, 70, 78, 86, 90, 94])
})

test('names of one screen share its record, and an unknown one has that of K9', () => {
  expect(getDeviceValuesConfig('SW785_XHDPI')).toBe(getDeviceValuesConfig('K6'))
  expect(getDeviceValuesConfig('k6')).toBe(getDeviceValuesConfig())
  expect(Object.keys(getDeviceValuesConfig('K6').style)).toEqual(['icon_style_34', 'icon_style_40'])
})
