/** The size of all texts in the program: chosen by the user, proposed from the screen at the first start. */
import { mkdir, readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { logger } from '../../base/node/logger.ts'
import { writeWholeFile } from '../../base/node/whole_file.ts'
import type { FontSizeConfig, FontSizeLevel } from '../../base/page_records.ts'
import type { MainService } from '../main_context.ts'
import { handlePageRequest, onPageMessage } from '../messaging/page_messages.ts'
import { userDataFolder } from '../program_files.ts'
import type { Shell } from '../shell/shell.ts'
import type { ShellWindow } from '../shell/window.ts'

const CACHE_DURATION = 5000
const LEVELS: readonly unknown[] = ['small', 'medium', 'large'] satisfies FontSizeLevel[]
const isLevel = (value: unknown): value is FontSizeLevel => LEVELS.includes(value)

export const getConfigFilePath = (): string => join(userDataFolder(), 'config', 'font_size.config.json')

/** `width` is the primary display's, as pages see it. */
export const calculateRecommendedLevel = (width: number): FontSizeLevel =>
  width >= 2560 ? 'large' : width >= 1920 ? 'medium' : 'small'

export class FontSizeStore {
  /** As last read. */
  level: FontSizeLevel = 'medium'
  private configCache: FontSizeConfig | undefined
  private configCacheTime = 0
  private isFirstTimeCreated = false
  private readonly file: string
  private readonly recommendedLevel: FontSizeLevel

  constructor(file: string, recommendedLevel: FontSizeLevel) {
    this.file = file
    this.recommendedLevel = recommendedLevel
  }

  /** The first start makes the file, with the proposed level. */
  async loadFontSizeInfo(forceReload = false): Promise<FontSizeConfig> {
    const { configCache } = this
    if (!forceReload && configCache && Date.now() - this.configCacheTime < CACHE_DURATION) return configCache
    const config = await this.read()
    this.configCache = config
    this.configCacheTime = Date.now()
    this.level = config.level
    return config
  }

  async saveFontSizeInfo(config: FontSizeConfig): Promise<boolean> {
    try {
      await mkdir(dirname(this.file), { recursive: true })
      await writeWholeFile(this.file, JSON.stringify(config, null, 2))
    } catch (error) {
      logger.error('[FontSize] Failed to save font size config:', error)
      return false
    }
    logger.info('[FontSize] Saved config:', config, this.file)
    this.configCache = undefined
    this.level = config.level
    return true
  }

  /** False for what is no level, and when it could not be stored. */
  async chooseLevel(level: unknown): Promise<boolean> {
    if (!isLevel(level)) {
      logger.error('Invalid font size level:', level)
      return false
    }
    const { recommendedLevel } = await this.loadFontSizeInfo()
    const isSaved = await this.saveFontSizeInfo({ level, isAutoSet: false, recommendedLevel })
    if (isSaved) logger.info(`Font size saved: ${level}, recommendedLevel preserved: ${recommendedLevel}`)
    return isSaved
  }

  /** This run has made the file, and no page has taken note of it yet. */
  isFirstTimeConfig(): boolean {
    return this.isFirstTimeCreated
  }

  resetFirstTimeFlag(): void {
    this.isFirstTimeCreated = false
  }

  private async read(): Promise<FontSizeConfig> {
    const { recommendedLevel } = this
    try {
      const stored = JSON.parse(await readFile(this.file, 'utf8')) as Partial<FontSizeConfig>
      return {
        level: isLevel(stored.level) ? stored.level : 'medium',
        isAutoSet: stored.isAutoSet ?? false,
        recommendedLevel: stored.recommendedLevel ?? recommendedLevel,
      }
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ENOENT') {
        logger.error('Failed to load font size config:', error)
        return { level: 'medium', isAutoSet: false, recommendedLevel }
      }
    }
    const config = { level: recommendedLevel, isAutoSet: false, recommendedLevel }
    logger.info('推荐级别:', config)
    this.isFirstTimeCreated = true
    await this.saveFontSizeInfo(config)
    return config
  }
}

let store: FontSizeStore | undefined

/** For pages that open; undefined until the setting has been read. */
export const currentFontSize = (): FontSizeLevel | undefined => store?.level

/** A page that cannot take the level keeps its old one. */
export async function applyFontSizeToWindow(window: ShellWindow, level: unknown): Promise<void> {
  if (window.destroyed || !isLevel(level)) return
  try {
    await window.evaluate(`{
      document.documentElement.dataset.fontSize = '${level}'
      document.documentElement.style.setProperty('--jmq-font-size-level', '${level}')
      console.log('[Main Process] Font size applied: ${level}')
    }`)
  } catch (error) {
    logger.error('[FontSize] Failed to apply font size to window:', error)
  }
}

export function applyFontSizeToAllWindows({ windows }: Pick<Shell, 'windows'>, level: unknown): void {
  for (const window of windows) void applyFontSizeToWindow(window, level)
  logger.info(`[FontSize] Applied font size ${String(level)} to ${windows.size} windows`)
}

export const fontSize: MainService = {
  async register({ shell }) {
    const { channels } = shell
    const { bounds } = await shell.display()
    const settings = new FontSizeStore(getConfigFilePath(), calculateRecommendedLevel(bounds.width))
    await settings.loadFontSizeInfo()
    store = settings
    for (const channel of ['font-size-get', 'font-size-get-sync'] as const) {
      handlePageRequest(channels, channel, async () => (await settings.loadFontSizeInfo()).level)
    }
    handlePageRequest(channels, 'font-size-config', () => settings.loadFontSizeInfo())
    handlePageRequest(channels, 'font-size-save', (_event, level) => settings.chooseLevel(level))
    handlePageRequest(channels, 'font-size-check-first-time', async () => {
      const config = await settings.loadFontSizeInfo()
      const isFirstTime = settings.isFirstTimeConfig()
      if (isFirstTime) {
        logger.info('[FontSize] First time config detected, recommended level:', config.recommendedLevel)
      }
      return { isFirstTime, config }
    })
    handlePageRequest(channels, 'font-size-reset-first-time', () => {
      settings.resetFirstTimeFlag()
      logger.info('[FontSize] First time flag reset')
    })
    onPageMessage(channels, 'broadcast-font-size', (_event, { level }) => {
      if (level) applyFontSizeToAllWindows(shell, level)
    })
  },
}
