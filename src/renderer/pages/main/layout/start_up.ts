import { reactive } from 'vue'
import type { UserRecord } from '../../../../base/bridge_types.ts'
import { isMas } from '../../../../base/env.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import storag from '../../../../base/utils/storage_utils.ts'
import { testMobileRules } from '../../../../base/utils/validate.ts'
import { isCloudSuccess } from '../../../shared/clients/cloud_http_client.ts'
import { setting } from '../../../shared/clients/settings_api.ts'
import { webapi } from '../../../shared/clients/web_api.ts'
import { appStore } from '../../../shared/store/app_store.ts'
import { syncNote } from '../../../shared/sync/sync_action.ts'
import { restoreSyncTime, syncState } from '../../../shared/sync/sync_state.ts'
import { versionUtils } from '../../../shared/version_utils.ts'

const START_MS = 1000

/** What the start of a signed-in session brings to light. */
export function useStartUp() {
  const found = reactive({
    /** 1: an update is to be downloaded; 3: it is ready to install. */
    softStatus: 0,
    hasFontSizeTip: false,
  })

  restoreSyncTime()
  const timer = window.setTimeout(() => {
    if (!isMas) void checkUpdate()
    if (!syncState.inSync) syncNote()
  }, START_MS)
  // the notes are shown first
  requestIdleCallback(() => {
    void refreshProfile()
    void syncAutomationAutoCycleConfig()
  })
  void checkFontSize()

  async function checkUpdate(): Promise<void> {
    try {
      found.softStatus = (await versionUtils.launchCheck()) ?? 0
    } catch (error) {
      shell.logger.error('首页检查版本更新红点失败', error)
    }
    const { softStatus } = found
    if (softStatus) shell.send('new_window', { name: 'appUpdater', softStatus })
  }

  async function checkFontSize(): Promise<void> {
    try {
      const { isFirstTime, config } = await shell.invoke('font-size-check-first-time')
      found.hasFontSizeTip = isFirstTime && Boolean(config.recommendedLevel)
    } catch (error) {
      console.error('[layout] the text size could not be checked', error)
    }
  }

  function closeFontSizeTip(): void {
    found.hasFontSizeTip = false
    shell.invoke('font-size-reset-first-time').catch((error: unknown) => {
      console.error('[layout] the text size tip will be shown again', error)
    })
  }

  return { found, closeFontSizeTip, stop: () => window.clearTimeout(timer) }
}

/** Name and picture may have changed on another device. */
async function refreshProfile(): Promise<void> {
  try {
    const reply = await webapi.getUserDetail(appStore.userId)
    if (!isCloudSuccess(reply) || !reply.data.data?.detail) return
    const { userName, userPhoto, loginMobile } = reply.data.data.detail
    const user = appStore.userInfo as UserRecord
    const changes = { userName, userPhoto, ...(testMobileRules(loginMobile) && { loginMobile }) }
    if (user.detail) appStore.asyncUpdateUser({ ...user, detail: { ...user.detail, ...changes } })
  } catch (error) {
    console.error('[layout] the profile stays as it was', error)
  }
}

const VIDI_MODEL_AUTO_CYCLE_CONFIG_KEY = 'vidi_model_auto_cycle'

/** The cloud says how far the assistant's timed tasks are spread; the core draws each delay. */
async function syncAutomationAutoCycleConfig(): Promise<void> {
  try {
    const value = firstConfigValue((await setting.getCommonConfigByKey(VIDI_MODEL_AUTO_CYCLE_CONFIG_KEY)).data)
    if (value === undefined) {
      shell.logger.warn('[layout] vidi model auto cycle config missing first value')
      return
    }
    storag.setVidiModelAutoCycle(value)
    const { applyAutomationAutoCycle } = await import('../../../assistant/opencode_bridge/automation_tasks.ts')
    await applyAutomationAutoCycle(value)
  } catch (error) {
    shell.logger.warn(`[layout] the timed tasks keep their earlier spread: ${errorMessage(error)}`)
  }
}

function firstConfigValue(body: unknown): unknown {
  if (Array.isArray(body)) return fieldsOf(body[0]).value
  const { data, result, list, records, value } = fieldsOf(body)
  const inner = data ?? result ?? list ?? records
  return inner === undefined ? value : firstConfigValue(inner)
}
