/** The cloud's cards bring commands of their own, which the assistant then knows like the user's. */
import { errorMessage } from '../../../base/error_message.ts'
import { fieldsOf, isRecord } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { firstText } from '../history_store/loose_values.ts'
import { saveCommandPrompt } from '../opencode_bridge/assistant_service.ts'

interface SavedCommand {
  readonly displayName: string
  readonly updateTime: unknown
  readonly updateTimeValue: number
}

const COMMAND_CACHE_VERSION = 2
const commandCacheKey = () => `mentra_home_welcome_command_cache:${storag.getUserId() || 'anonymous'}`

export const normalizeCommandName = (name: unknown): string =>
  firstText(name)
    .replaceAll('\\', '/')
    .replace(/^\/+|\.md$/gi, '')
    .split(/[/:]+/)
    .map((piece) => piece.trim().toLowerCase())
    .flatMap((piece) => piece.replace(/[^a-z\d._-]+/g, '-').replace(/^-+|-+$/g, '') || [])
    .join(':')

/** The names that can be used now. A command is saved again only when the cloud has changed it. */
export async function installHomeWelcomeCommands(entries: readonly unknown[]): Promise<ReadonlySet<string>> {
  const saved = readCommandCache()
  const usable = new Set<string>()
  let hasSaved = false
  await Promise.all(
    entries.map(fieldsOf).map(async (entry) => {
      const [name, content] = [normalizeCommandName(entry.command), firstText(entry.commandContent)]
      if (!name || !content) return
      const displayName = firstText(entry.title, name)
      const updateTimeValue = Number(firstText(entry.updateTime) || NaN) || Date.parse(firstText(entry.updateTime)) || 0
      const earlier = saved[name]
      const isKnown = updateTimeValue > 0 && earlier?.displayName === displayName
      if (isKnown && earlier.updateTimeValue >= updateTimeValue) return void usable.add(name)
      try {
        const description = firstText(entry.title, entry.configContent)
        const command = { name, displayName, description, content, overwrite: true, setsOtherAside: !earlier }
        const answer = await saveCommandPrompt(command)
        if (!answer.success) throw new Error(answer.error)
        usable.add(name)
        hasSaved = true
        if (updateTimeValue) saved[name] = { displayName, updateTime: entry.updateTime, updateTimeValue }
      } catch (error) {
        const details = { command: name, contentLength: content.length, error: errorMessage(error) }
        shell.logger.warn('[mentra] save home welcome command failed', details)
      }
    }),
  )
  if (hasSaved) {
    pageStorage.setJson(commandCacheKey(), { version: COMMAND_CACHE_VERSION, updatedAt: Date.now(), commands: saved })
    dispatchEvent(new CustomEvent('mentra:commands-updated'))
  }
  return usable
}

function readCommandCache(): Record<string, SavedCommand> {
  const { version, commands } = fieldsOf(pageStorage.getJson(commandCacheKey()))
  if (version !== COMMAND_CACHE_VERSION || !isRecord(commands)) return {}
  const isSaved = (entry: [string, unknown]): entry is [string, SavedCommand] =>
    typeof fieldsOf(entry[1]).updateTimeValue === 'number'
  return Object.fromEntries(Object.entries(commands).filter(isSaved))
}
