import dayjs from 'dayjs'
import rendererConfig from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { timesOf } from '../../../base/schedule/schedule_days.ts'
import { listOf } from '../../../base/read_values.ts'
import { cloudHttpClient, isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { coreHttpClient } from '../../shared/clients/core_client.ts'
import { getRecentList } from '../../notes/state/list_loading.ts'
import { noteListState } from '../../notes/state/list_values.ts'
import { cacheHomeWelcomeIconUrl } from '../opencode_bridge/assistant_service.ts'
import { buildHomeWelcomeCards, type HomeWelcomeCard } from './home_cards.ts'
import { installHomeWelcomeCommands } from './home_commands.ts'
import { computeHomeRecommendationStatistics, startOfWeek } from './home_statistics.ts'

const GRID_CACHE_VERSION = 3
const gridCacheKey = () => `mentra_home_welcome_grid_config:${storag.getUserId() || 'anonymous'}`

let hasSeenNotes = true
let loading: Promise<readonly HomeWelcomeCard[]> | undefined

/** The last cards were chosen before there was any note. */
export const isWaitingForNotes = (): boolean => !hasSeenNotes

/** The cards that were shown last. */
export function readHomeWelcomeGridCache(): readonly HomeWelcomeCard[] {
  const { version, items } = fieldsOf(pageStorage.getJson(gridCacheKey()))
  const isCard = (item: unknown): item is HomeWelcomeCard => {
    const { questions, command } = fieldsOf(item)
    return listOf(questions).some(Boolean) || !!command
  }
  return version === GRID_CACHE_VERSION ? listOf(items).filter(isCard) : []
}

/** None when the cloud gives none; the cards on screen then stay. */
export function loadHomeWelcomeCards(): Promise<readonly HomeWelcomeCard[]> {
  return (loading ??= fetchCards()
    .catch((error: unknown) => {
      shell.logger.warn(`[mentra] load home welcome config failed: ${errorMessage(error)}`)
      return []
    })
    .finally(() => (loading = undefined)))
}

async function fetchCards(): Promise<HomeWelcomeCard[]> {
  const reply = await cloudHttpClient.post(rendererConfig.URL_MENTRA_CHAT.getHomeConfig)
  const entries = isCloudSuccess(reply) ? listOf(reply.data.data) : []
  if (!entries.length) return []
  const now = Date.now()
  const days = { startDay: startOfWeek(now), endDay: dayjs(now).endOf('day').valueOf() + 1 }
  const [commands, notes, schedules] = await Promise.all([
    installHomeWelcomeCommands(entries),
    getRecentList().then(() => noteListState.noteList),
    coreHttpClient.post('/schedule/getScheduleAllByRange', days),
  ])
  hasSeenNotes = notes.length > 0
  const agenda = (schedules.data ?? []).map((event) => ({ ...event, startTime: timesOf(event).start }))
  const statistics = computeHomeRecommendationStatistics(notes, agenda, Date.now())
  const items = buildHomeWelcomeCards(entries, statistics, { commands })
  writeHomeWelcomeGridCache(items)
  // Not awaited: a slow picture must not keep the cards back. From the next time on the core's copies are shown.
  if (items.some(({ iconUrl }) => iconUrl)) void cacheHomeWelcomeIcons(items).then(writeHomeWelcomeGridCache)
  return items
}

function writeHomeWelcomeGridCache(items: readonly HomeWelcomeCard[]): void {
  if (items.length) pageStorage.setJson(gridCacheKey(), { version: GRID_CACHE_VERSION, updatedAt: Date.now(), items })
}

const cacheHomeWelcomeIcons = (items: readonly HomeWelcomeCard[]): Promise<HomeWelcomeCard[]> =>
  Promise.all(
    items.map(async (item) => {
      const answer = item.iconUrl ? await cacheHomeWelcomeIconUrl(item.iconUrl).catch(() => undefined) : undefined
      return answer?.success ? { ...item, localIconPath: answer.publicPath } : item
    }),
  )
