import { type Ref, ref, watch } from 'vue'
import { isMac, isMas, isWin, isWin7 } from '../../../../base/env.ts'
import { type ReleaseNotes, readReleaseNotes } from '../../../account/updates/release_notes.ts'

const appId = isWin7 ? 'jmq-win7' : isWin ? 'jmq-PC' : isMac || isMas ? 'jmq-mac' : ''

/** What the cloud tells about the version; asked while it is offered. */
export function useReleaseNotes(isVisible: Ref<boolean>, targetVersion: Ref<string | undefined>) {
  const isLoading = ref(false)
  const versionName = ref('')
  const notes = ref<ReleaseNotes>()

  watch(
    [isVisible, targetVersion],
    async ([visible, target]) => {
      const version = (target ?? '').trim().replace(/^v/i, '')
      if (!visible || !appId || !version) return
      versionName.value = ''
      notes.value = undefined
      isLoading.value = true
      const isCurrent = () => target === targetVersion.value
      try {
        const { code, data } = (await api.getPcLastUpdateInfo(appId, version)).data
        if (!isCurrent() || code !== 200) return
        versionName.value = String(data.versionName ?? '').trim()
        notes.value = data.des ? readReleaseNotes(data.des) : undefined
      } catch (error) {
        shell.logger.warn('获取静默更新日志失败', error)
      } finally {
        if (isCurrent()) isLoading.value = false
      }
    },
    { immediate: true },
  )

  return { isLoading, versionName, notes }
}

/** With a "V" in front, unless it has one. */
export const displayVersion = (name: string): string => (!name || /^v/i.test(name) ? name : `V${name}`)
