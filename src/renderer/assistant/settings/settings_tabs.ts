import type { Component } from 'vue'
import type { MentraVidiIconName } from '../../icons/mentra_vidi_icon.ts'
import { isMentraVidiUnsupportedBuild } from '../../shared/mentra_vidi_feature.ts'
import AutomationTab from './automation/automation_tab.vue'
import GeneralTab from './general_tab.vue'
import MemoryTab from './memory_tab.vue'
import ModelTab from './models/model_tab.vue'
import PersonalTab from './personal_tab.vue'
import RemoteTab from './remote/remote_tab.vue'
import SkillsTab from './skills/skills_tab.vue'

type SettingsTabKey = 'model' | 'skills' | 'automation' | 'remote' | 'personal' | 'memory' | 'general'

interface SettingsTab {
  readonly key: SettingsTabKey
  readonly label: string
  readonly icon: MentraVidiIconName
  /** Loads its data each time its tab is chosen. */
  readonly view: Component
}

const TABS: readonly SettingsTab[] = [
  {
    key: 'model',
    label: '模型',
    icon: 'tab-model',
    view: ModelTab,
  },
  {
    key: 'skills',
    label: '技能',
    icon: 'tab-skill',
    view: SkillsTab,
  },
  {
    key: 'automation',
    label: '自动任务',
    icon: 'tab-tasks',
    view: AutomationTab,
  },
  {
    key: 'remote',
    label: '远程控制',
    icon: 'tab-control',
    view: RemoteTab,
  },
  {
    key: 'personal',
    label: '个性化',
    icon: 'tab-self-setting',
    view: PersonalTab,
  },
  {
    key: 'memory',
    label: '记忆管理',
    icon: 'tab-memory',
    view: MemoryTab,
  },
  {
    key: 'general',
    label: '通用设置',
    icon: 'settings',
    view: GeneralTab,
  },
]

export const visibleTabs = (): readonly SettingsTab[] =>
  TABS.filter(({ key }) => key !== 'remote' || !isMentraVidiUnsupportedBuild())

const WORDS: readonly (readonly [SettingsTabKey, RegExp])[] = [
  ['model', /model|模型/],
  ['remote', /remote|远程/],
  ['automation', /automation|自动任务/],
  ['skills', /skill|技能/],
  ['general', /general|通用|设置/],
]

/** The tab that a request names, exactly or in other words. */
export function resolveSettingsTab(requested: string, visible: readonly SettingsTab[] = visibleTabs()): SettingsTabKey {
  const name = requested.trim().toLowerCase()
  const exact = TABS.find(({ key }) => key === requested)?.key
  const wanted = exact ?? WORDS.find(([, words]) => words.test(name))?.[0]
  return visible.find(({ key }) => key === wanted)?.key ?? 'skills'
}
