import { pageStorage } from '../../../base/page_storage.ts'

/** Tells the main process whether the user wants the machine awake on mains power; yes unless switched off. */
export async function syncPowerSleepSetting(): Promise<{ enabled: boolean }> {
  const isWanted = pageStorage.getText('mentra_power_sleep_prevention_enabled') !== '0'
  const { enabled } = await shell.invoke('power-sleep-prevention-save', { enabled: isWanted })
  return { enabled }
}
