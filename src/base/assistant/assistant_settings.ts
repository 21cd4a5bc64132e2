/** What the core tells the pages about the assistant's models, skills and memory. */

/** The assistant's operations report their failures inside a successful envelope. */
export type Outcome<Fields = {}, RefusalFields = {}> =
  | ({ readonly success: true } & Fields)
  | ({ readonly success: false; readonly error: string } & RefusalFields)

export interface ModelView {
  readonly name: string
  readonly limit: { readonly context: number; readonly input: number; readonly output: number }
  readonly modalities: { readonly input: readonly string[]; readonly output: readonly string[] }
}

export interface ProviderView {
  readonly name: string
  readonly npm: string
  readonly options: { readonly baseURL: string; readonly apiKey: string }
  readonly models: Readonly<Record<string, ModelView>>
}

/** The sections of the settings file as they stand, and what follows from them. Holds API keys in clear. */
export interface GlobalConfigView {
  readonly [section: string]: unknown
  readonly model: string
  readonly small_model: string
  readonly provider: Readonly<Record<string, ProviderView>>
}

export type ConfigChange = Outcome<{ readonly config: GlobalConfigView }>

/** What is left out or empty keeps its stored value. */
export interface ProviderRequest {
  readonly id?: string
  readonly originalId?: string
  readonly name?: string
  readonly npm?: string
  readonly baseURL?: string
  readonly apiKey?: string
  readonly models?: Readonly<Record<string, Partial<ModelView>>>
}

export type ProviderModelListResult = Outcome<
  { readonly models: readonly { readonly id: string; readonly name: string }[]; readonly rawData: unknown },
  { readonly rawData?: unknown }
>

export type MemorySource = 'general' | 'user'

export interface LocalMemoryEntry {
  /** The source and a position, as in "user-3": it names another entry once the file has changed. */
  readonly id: string
  readonly source: MemorySource
  readonly sourceLabel: string
  readonly text: string
}

export interface LocalMemoryList {
  readonly enabled: boolean
  readonly root: string
  readonly items: readonly LocalMemoryEntry[]
}

export interface SkillView {
  readonly id: string
  readonly directoryName: string
  readonly name: string
  readonly displayName: string
  readonly description: string
  readonly location: string
  readonly source: 'builtin' | 'custom'
  readonly builtin: boolean
  readonly removable: boolean
  readonly hidden: boolean
}

export interface SkillTarget {
  readonly overwrite?: boolean
  readonly targetName?: string
}

export type SkillInstall = Outcome<
  { readonly skill: SkillView },
  { readonly code?: 'SKILL_EXISTS' | 'INVALID_SKILL_PACKAGE' }
>

export type HubInstall = SkillInstall & {
  readonly sha256?: string
  readonly cleanupFailed?: true
  readonly warning?: string
}

export type IconCacheResult = Outcome<{ readonly fileName: string; readonly publicPath: string }>
