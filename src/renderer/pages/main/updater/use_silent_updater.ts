import { computed, onMounted, onScopeDispose, ref } from 'vue'
import type { SilentUpdaterState } from '../../../../base/page_records.ts'

/** Follows the updater of the main process, which has fetched a new version before anything shows. */
export function useSilentUpdater() {
  const state = ref<SilentUpdaterState>({ enabled: false, status: 'disabled', currentVersion: '' })
  const isInstalling = ref(false)
  const isVisible = computed(() => state.value.enabled && state.value.status === 'downloaded' && !isInstalling.value)

  onScopeDispose(
    shell.on('silent_updater', (_record, { event, state }) => {
      if (event === 'downloaded') isInstalling.value = false // also when the user keeps the program running after all
      merge(state)
    }),
  )
  onMounted(async () => {
    try {
      const { installedVersion, ...found } = await shell.invoke('silent-updater-get-state')
      if (installedVersion) report('app_update_success', installedVersion)
      merge(found)
    } catch (error) {
      shell.logger.error('获取静默更新状态失败', error)
    }
  })

  /** A field that the new state does not have keeps its value. */
  function merge(next: SilentUpdaterState | undefined): void {
    if (!next) return
    const held = state.value
    if (next.status === 'error' && held.status !== 'error') {
      const stage = failedStage(held.status, isInstalling.value)
      report('app_update_fail', {
        from_version: next.currentVersion || held.currentVersion,
        target_version: next.targetVersion || held.targetVersion || '',
        fail_stage: stage,
        fail_reason: `${stage}_error`,
      })
    }
    state.value = { ...held, ...next }
  }

  async function install(): Promise<void> {
    const { status, currentVersion, targetVersion } = state.value
    if (isInstalling.value || status !== 'downloaded') return
    report('app_update_click', { from_version: currentVersion, target_version: targetVersion })
    isInstalling.value = true
    try {
      const answer = await shell.invoke('silent-updater-install-now')
      merge(answer.state)
      if (!answer.ok) isInstalling.value = false
    } catch (error) {
      isInstalling.value = false
      shell.logger.error('触发静默更新安装失败', error)
    }
  }

  return { state, isInstalling, isVisible, install }
}

function failedStage(status: SilentUpdaterState['status'], isInstalling: boolean): 'install' | 'download' | 'check' {
  if (isInstalling || status === 'preparing') return 'install'
  return status === 'downloading' || status === 'available' ? 'download' : 'check'
}

function report(event: string, fields: object): void {
  try {
    globalThis.VexoCollector?.onEvent(event, fields)
  } catch (error) {
    shell.logger.warn('升级埋点上报失败', error)
  }
}
