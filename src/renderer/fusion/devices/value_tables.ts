import { isProfileName, lengthOf, type ProfileName, scaleX, type Screen, SCREENS } from './screens.ts'

/** Lengths ("px34", "px120y") as numbers of pixels, text sizes ("sp10") as texts with their unit. */
export type DimenTable = Readonly<Record<string, number | string>>
/** Styles in the terms of Android's layout resources. */
export type StyleTable = Readonly<Record<string, Readonly<Record<string, string>>>>

export interface DeviceValuesConfig {
  readonly dimen: DimenTable
  readonly style: StyleTable
}

interface Recipe {
  /** The text size of "spN" before it is rounded. */
  readonly textSize: (screen: Screen, size: number) => number
  readonly lastX?: number
  readonly lastY?: number
  readonly style?: StyleTable
}

const square = (side: number) => ({
  'android:layout_width': `@dimen/px${side}`,
  'android:layout_height': `@dimen/px${side}`,
})
const optionIcon = (side: number) => ({ ...square(side), 'android:scaleType': 'fitXY' })
const OPTION_TEXT = { 'android:textSize': '@dimen/px21' }

const STANDARD_STYLES: StyleTable = {
  icon_style_34: square(34),
  icon_style_40: square(40),
  option_icon_style_36: optionIcon(36),
  option_icon_style_40: optionIcon(40),
  option_text_style_21: OPTION_TEXT,
}

const byWidth = (factor: number) => (screen: Screen, size: number) => scaleX(screen, size) * factor

const K9: Recipe = { textSize: byWidth(11 / 16) }
const K6: Recipe = {
  textSize: (_screen, size) => size * 0.770105,
  lastX: 1440,
  lastY: 1920,
  style: { icon_style_34: square(36), icon_style_40: square(44) },
}

const RECIPES: Readonly<Record<ProfileName, Recipe>> = {
  K9,
  K6,
  SW1020_HDPI: { textSize: byWidth(1) },
  SW1200_XHDPI: { textSize: byWidth(11 / 16) },
  SW1275_HDPI: { textSize: byWidth(1), lastX: 1650, lastY: 2200 },
  SW700_XHDPI: {
    textSize: byWidth(11 / 16),
    style: {
      ...STANDARD_STYLES,
      option_icon_style_40: optionIcon(44),
      option_text_style_21: { ...OPTION_TEXT, 'android:textStyle': 'bold' },
    },
  },
  SW730_MDPI: { textSize: byWidth(11 / 9) },
  SW785_XHDPI: K6,
  SW930_XHDPI: { textSize: byWidth(11 / 16), style: {} },
  SW960_HDPI: { textSize: byWidth(11 / 10) },
  SW960_XHDPI: K9,
}

/** A record has over 3,000 entries, so it is made when it is first asked for. */
const DEVICE_VALUES_CONFIGS = new Map<Recipe, DeviceValuesConfig>()

/** An unknown name gives the record of K9. */
export function getDeviceValuesConfig(name = 'K9'): DeviceValuesConfig {
  const profile = isProfileName(name) ? name : 'K9'
  const recipe = RECIPES[profile]
  const record = DEVICE_VALUES_CONFIGS.get(recipe) ?? {
    dimen: dimensOf(SCREENS[profile], recipe),
    style: structuredClone(recipe.style ?? STANDARD_STYLES),
  }
  DEVICE_VALUES_CONFIGS.set(recipe, record)
  return record
}

function dimensOf(screen: Screen, { textSize, lastX = 1404, lastY = 1872 }: Recipe): DimenTable {
  // the notebook's tables round halves to the even hundredth
  const hundredths = new Intl.NumberFormat('en', {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
    roundingMode: 'halfEven',
  })
  const dimen: Record<string, number | string> = {}
  for (let size = 1; size <= lastX; size++) dimen[`px${size}`] = lengthOf(screen, `px${size}`)
  for (let size = 1; size <= lastY; size++) dimen[`px${size}y`] = lengthOf(screen, `px${size}y`)
  for (let size = 1; size <= 100; size++) dimen[`sp${size}`] = `${hundredths.format(textSize(screen, size))}sp`
  return dimen
}
