import type { OpenModelConfig } from '../page_records.ts'
import type {
  ConfigChange,
  GlobalConfigView,
  HubInstall,
  IconCacheResult,
  LocalMemoryList,
  Outcome,
  ProviderModelListResult,
  ProviderRequest,
  SkillInstall,
  SkillTarget,
  SkillView,
} from './assistant_settings.ts'

/** The rows of the assistant's route table for models, memory and skills. */
export interface AssistantSettingsRoutes {
  'GET /config': { params: {}; data: GlobalConfigView }
  'POST /config/default-model': { params: { model: string; smallModel?: string }; data: ConfigChange }
  'POST /config/providers': { params: ProviderRequest; data: ConfigChange }
  'DELETE /config/providers/:providerId': { params: { providerId: string }; data: ConfigChange }
  'POST /config/providers/fetch-models': { params: { baseURL: string; apiKey: string }; data: ProviderModelListResult }

  'GET /open-model/config': { params: {}; data: OpenModelConfig }
  'POST /open-model/config': { params: Partial<OpenModelConfig>; data: OpenModelConfig }

  'POST /config/memory': { params: { enabled: boolean }; data: ConfigChange }
  'GET /config/memory/entries': { params: {}; data: LocalMemoryList }
  'DELETE /memory/local': { params: {}; data: { success: true; clearedFiles: number; files: string[] } }
  'DELETE /memory/local/entries/:entryId': {
    /** `digest` is the SHA-256 of the listed text, in hex: with it, no other entry can go in its place. */
    params: { entryId: string; digest?: string }
    data: { success: true; deleted: true; id: string; file: string }
  }

  'GET /skills': { params: {}; data: { success: true; skills: SkillView[] } }
  'GET /skills/builtin': { params: {}; data: { success: true; skills: SkillView[] } }
  'POST /config/skills/permission': {
    params: { skillName: string; permission: 'allow' | 'ask' | 'deny' }
    data: ConfigChange
  }
  'POST /skills/install/local': { params: SkillTarget & { sourceDir: string }; data: SkillInstall }
  'POST /skills/install/package': { params: SkillTarget & { packagePath: string }; data: SkillInstall }
  'POST /skills/install/skills-hub': {
    params: SkillTarget & { downloadUrl: string; sha256?: string; skillId?: string; version?: string }
    data: HubInstall
  }
  'POST /skills/reinstall': { params: { skillLocation: string }; data: SkillInstall }
  'DELETE /skills': { params: { skillLocation: string }; data: Outcome }

  'POST /home-welcome-icons/cache': { params: { iconUrl: string }; data: IconCacheResult }
  /** Answers with the picture itself, and unsigned: a page shows it as an image. */
  'GET /home-welcome-icons/:fileName': { params: { fileName: string }; data: void }
}
