import dayjs from 'dayjs'
import { listOf } from '../../../base/assistant/chat_store.ts'
import rendererConfig from '../../../base/config.ts'
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { cloudHttpClient, isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { coreHttpClient } from '../../shared/clients/core_http_client.ts'
import { buildHomeWelcomeCards, type HomeWelcomeCard } from './home_cards.ts'
import { computeHomeRecommendationStatistics, startOfWeek } from './home_statistics.ts'

const GRID_CACHE_VERSION = 3
const gridCacheKey = () => `mentra_home_welcome_grid_config:${storag.getUserId() || 'anonymous'}`

let loading: Promise<readonly HomeWelcomeCard[]> | undefined

/** The cards that were shown last. */
export function readHomeWelcomeGridCache(): readonly HomeWelcomeCard[] {
  const { version, items } = fieldsOf(pageStorage.getJson(gridCacheKey()))
  const isCard = (item: unknown): item is HomeWelcomeCard => Array.isArray(fieldsOf(item).questions)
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
  const [notes, schedules] = await Promise.all([
    coreHttpClient.get('/list/list', { orderType: 1, ascType: 1 }),
    coreHttpClient.post('/schedule/getScheduleAllByRange', days),
  ])
  const statistics = computeHomeRecommendationStatistics(listOf(notes.data), listOf(schedules.data), Date.now())
  const items = buildHomeWelcomeCards(entries, statistics)
  if (items.length) pageStorage.setJson(gridCacheKey(), { version: GRID_CACHE_VERSION, updatedAt: now, items })
  return items
}
