/** Whether the computer stays awake on mains power. It is stored here, since the main process forgets it at its end. */
import { pageStorage } from '../../base/page_storage.ts'

const KEY = 'mentra_power_sleep_prevention_enabled'

/** Yes unless switched off. */
export const readPowerSleepPreventionSetting = (): boolean => pageStorage.getText(KEY) !== '0'

export const writePowerSleepPreventionSetting = (enabled: boolean): void =>
  pageStorage.setText(KEY, enabled ? '1' : '0')

/** Answers what holds now. */
export const savePowerSleepPrevention = (enabled: boolean): Promise<{ enabled: boolean }> =>
  shell.invoke('power-sleep-prevention-save', { enabled })

export const syncPowerSleepSetting = (): Promise<{ enabled: boolean }> =>
  savePowerSleepPrevention(readPowerSleepPreventionSetting())
