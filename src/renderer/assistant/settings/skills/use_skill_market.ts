import { onUnmounted, ref, shallowRef } from 'vue'
import { errorMessage } from '../../../../base/error_message.ts'
import { confirmDeletion } from '../../../shared/dialogs/confirm_deletion.ts'
import { DoneMessage } from '../../../shared/reset_message.ts'
import { installHubSkill, installSkillWithOverwriteConfirm } from '../../opencode_bridge/assistant_service.ts'
import {
  hasMoreSkillMarketItems,
  mergeSkillMarketPage,
  searchSkillMarket,
  type SkillMarketItem,
} from '../../opencode_bridge/skill_market.ts'
import { notifySkillsUpdated } from '../../skills/skill_notices.ts'

const PAGE_SIZE = 12
const TYPING_MS = 800

export const confirmOverwrite = (): Promise<boolean> =>
  confirmDeletion({
    title: '同名技能已存在',
    question: '已存在同名技能，是否覆盖安装？',
    hint: '覆盖后本地同名技能会替换为当前选择的版本。',
    action: '覆盖安装',
    isForGood: true,
  })

/** The cloud's market, page by page. `refresh` loads the installed skills anew. */
export function useSkillMarket(refresh: () => Promise<unknown>) {
  const items = shallowRef<readonly SkillMarketItem[]>([])
  const search = ref('')
  const hasMore = ref(false)
  const loading = ref<'first' | 'more'>()
  const failure = ref('')
  /** The item that is being installed. */
  const installingId = ref('')
  let page = 0
  let typingTimer = 0
  /** Only the answer to the newest search counts. */
  let newest = new AbortController()

  function searchNow() {
    clearTimeout(typingTimer)
    newest.abort()
    newest = new AbortController()
    return loadPage('first', newest.signal)
  }

  function searchSoon() {
    clearTimeout(typingTimer)
    typingTimer = window.setTimeout(() => void searchNow(), TYPING_MS)
  }

  const loadMore = async () => {
    if (hasMore.value && !loading.value) await loadPage('more', newest.signal)
  }

  async function loadPage(kind: 'first' | 'more', signal: AbortSignal) {
    const isFirst = kind === 'first'
    const wanted = isFirst ? 1 : page + 1
    loading.value = kind
    failure.value = ''
    try {
      const found = await searchSkillMarket({ query: search.value, page: wanted, pageSize: PAGE_SIZE })
      if (signal.aborted) return
      items.value = mergeSkillMarketPage(items.value, found.skills, isFirst)
      const { total } = found.pagination
      const loaded = items.value.length
      hasMore.value = hasMoreSkillMarketItems({ loaded, total, pageItemCount: found.skills.length })
      page = wanted
    } catch (error) {
      if (signal.aborted) return
      shell.logger.warn(`[mentra][skill-market] ${errorMessage(error)}`)
      failure.value = errorMessage(error) || (isFirst ? '技能广场加载失败' : '加载更多技能失败')
      if (isFirst) items.value = []
      hasMore.value &&= !isFirst
    }
    loading.value = undefined
  }

  /** Whether the skill is installed. */
  async function install(item: SkillMarketItem): Promise<boolean> {
    if (installingId.value) return false
    installingId.value = item.id
    try {
      const { id, directoryName, version, downloadUrl, sha256 } = item
      const outcome = await installSkillWithOverwriteConfirm({
        install: (overwrite) =>
          installHubSkill({ skillId: id, targetName: directoryName, version, downloadUrl, sha256, overwrite }),
        confirmOverwrite,
        refresh,
      })
      if (outcome.status === 'cancelled') return false
      notifySkillsUpdated()
      if (outcome.result.warning) DoneMessage.error(outcome.result.warning)
      else DoneMessage.success('技能安装成功')
      return true
    } catch (error) {
      DoneMessage.error(errorMessage(error) || '技能安装失败')
      return false
    } finally {
      installingId.value = ''
    }
  }

  onUnmounted(() => {
    clearTimeout(typingTimer)
    newest.abort()
  })
  return { items, search, hasMore, loading, failure, installingId, searchNow, searchSoon, loadMore, install }
}
