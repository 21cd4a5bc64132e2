import { ref, shallowRef } from 'vue'
import type { SkillView } from '../../../../base/assistant/assistant_settings.ts'
import type { CommandPromptEntry } from '../../../../base/assistant/assistant_turn_routes.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { Quote } from '../../../../base/utils/string_utils.ts'
import { fetchCommandPrompts, fetchInstalledSkills } from '../../opencode_bridge/assistant_service.ts'
import type { HomeWelcomeCard } from '../../welcome/home_cards.ts'
import { readHomeWelcomeGridCache } from '../../welcome/home_config.ts'

/** What can be called by its name: a skill, or a command of the user's. */
export interface SkillMenuItem {
  readonly name: string
  readonly displayName: string
  readonly description: string
  readonly source: 'builtin' | 'custom' | 'command'
}

/** Those of the last answer; the core is asked again after each change, and never twice at once. */
export function useSkillMenuItems() {
  const items = shallowRef<readonly SkillMenuItem[]>([])
  const isLoading = ref(false)
  let isWanted = false

  async function loadSkillMenuItems(): Promise<void> {
    isWanted = true
    if (isLoading.value) return
    isLoading.value = true
    while (isWanted) {
      isWanted = false
      const [skills, commands] = await Promise.all([
        fetchInstalledSkills().then((answer) => answer.skills, nothing('skills')),
        fetchCommandPrompts().then((answer) => answer.commands, nothing('commands')),
      ])
      items.value = buildSkillMenuItems(skills, commands, readHomeWelcomeGridCache())
    }
    isLoading.value = false
  }
  return { items, isLoading, loadSkillMenuItems }
}

const nothing = (what: string) => (error: unknown) => {
  shell.logger.warn(`[mentra] the ${what} could not be read: ${errorMessage(error)}`)
  return []
}

/** The commands first. One that came with a card of the welcome page is called as the card is. */
function buildSkillMenuItems(
  skills: readonly SkillView[],
  commands: readonly CommandPromptEntry[],
  cards: readonly Pick<HomeWelcomeCard, 'command' | 'title'>[],
): SkillMenuItem[] {
  const titles = new Map(cards.map(({ command = '', title }) => [command.trim().toLowerCase(), title.trim()]))
  const named = [
    ...commands.map(({ name, displayName, ...rest }) => {
      const own = displayName && displayName !== name ? displayName : titles.get(name.toLowerCase())
      return { ...rest, name, displayName: own ?? '', source: 'command' as const }
    }),
    ...skills.map(({ source, builtin, ...rest }) => ({
      ...rest,
      source: source === 'custom' || !builtin ? ('custom' as const) : ('builtin' as const),
    })),
  ]
  return named.flatMap(({ name, displayName, description, source, hidden }) =>
    hidden || !name.trim()
      ? []
      : {
          name: name.trim(),
          displayName: displayName.trim() || name.trim(),
          description: description.replace(/\s+/g, ' ').trim(),
          source,
        },
  )
}

const MOST_FOUND = 8

export function findSkillMenuItems(
  items: readonly SkillMenuItem[],
  { keyword, allowsCommands }: { readonly keyword: string; readonly allowsCommands: boolean },
): readonly SkillMenuItem[] {
  const offered = allowsCommands ? items : items.filter(({ source }) => source !== 'command')
  const words = keyword.trim().toLowerCase().replace(/^\//, '')
  if (!words) return offered
  const isFound = ({ name, displayName, description }: SkillMenuItem) =>
    [name, displayName, description].some((text) => text.toLowerCase().includes(words))
  return offered.filter(isFound).slice(0, MOST_FOUND)
}

/** The skills of the message: those chosen as tokens, else those that it calls by their names. */
export function findRequestedSkills(text: string, skills: readonly string[]): string[] {
  const places = skills.map((name) => {
    const word = new RegExp(`(?<![\\w.-])${Quote(name)}(?![\\w.-])`, 'i')
    return { name, at: text.search(word) }
  })
  return places
    .filter(({ at }) => at >= 0)
    .toSorted((a, b) => a.at - b.at)
    .map(({ name }) => name)
}
