import { computed, ref, shallowRef } from 'vue'
import type { GlobalConfigView, SkillView } from '../../../../base/assistant/assistant_settings.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { confirmDeletion } from '../../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import type { SkillPermission } from '../../asks/skill_permission.ts'
import {
  applySkillPermission,
  fetchInstalledSkills,
  fetchRuntimeConfig,
  uninstallSkill,
} from '../../opencode_bridge/assistant_service.ts'
import { notifySkillsUpdated } from '../../skills/skill_notices.ts'
import { showSkills } from './skill_views.ts'

/** The skills on this computer, and what the assistant may do with each. */
export function useInstalledSkills() {
  const skills = shallowRef<readonly SkillView[]>([])
  const config = shallowRef<GlobalConfigView>()
  const isLoading = ref(false)
  /** The skill that is being changed. */
  const busyId = ref('')
  const shown = computed(() => (config.value ? showSkills(skills.value, config.value) : []))

  async function load() {
    isLoading.value = true
    try {
      const [newConfig, list] = await Promise.all([fetchRuntimeConfig(), fetchInstalledSkills()])
      config.value = newConfig
      skills.value = list.skills
    } finally {
      isLoading.value = false
    }
  }

  const refresh = () => load().catch((error: unknown) => DoneMessage.error(errorMessage(error) || '加载技能数据失败'))

  async function setPermission({ id, name }: SkillView, permission: SkillPermission) {
    busyId.value = id
    try {
      const answer = await applySkillPermission(name, permission)
      if (!answer.success) throw new Error(answer.error)
      config.value = answer.config
      notifySkillsUpdated()
    } catch (error) {
      DoneMessage.error(errorMessage(error) || '更新技能权限失败')
    }
    busyId.value = ''
  }

  /** Whether the skill is gone. */
  async function uninstall({ id, location, displayName, name }: SkillView): Promise<boolean> {
    const title = displayName || name
    const isSure = await confirmDeletion({
      title: '卸载技能',
      question: `确认卸载自定义技能「${title}」吗？`,
      hint: '卸载后该技能会从本地 skills 目录移除。',
      action: '确认卸载',
      isForGood: true,
    })
    if (!isSure) return false
    busyId.value = id
    try {
      const answer = await uninstallSkill(location)
      if (!answer.success) throw new Error(answer.error)
    } catch (error) {
      DoneMessage.error(errorMessage(error) || '卸载技能失败')
      return false
    } finally {
      busyId.value = ''
    }
    skills.value = skills.value.filter((skill) => skill.id !== id)
    notifySkillsUpdated()
    DoneMessage.success(`已卸载技能「${title}」`)
    // Another skill of the same name may come to light.
    void refresh()
    return true
  }

  void refresh()
  return { shown, isLoading, busyId, load, refresh, setPermission, uninstall }
}
