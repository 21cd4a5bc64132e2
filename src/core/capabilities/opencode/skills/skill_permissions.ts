import { fieldsOf } from '../../../../base/is_record.ts'
import { type PermissionAction, isPermissionAction } from '../common/permission_rules.ts'
import { trimText } from '../common/text_utils.ts'
import {
  listBuiltinSkillDirs,
  listSkillDirsUnderRoot,
  readSkillDocumentMeta,
  resolveSkillRootPath,
} from './skill_utils.ts'

/** The user's stored choice wins; without one, the program's skills run unasked and the user's own are asked about. */
export async function resolveSkillPermissionEntries(
  stored: unknown,
  documentSkills: readonly string[],
): Promise<[string, PermissionAction][]> {
  const table = new Map<string, PermissionAction>()
  for (const [key, value] of Object.entries(fieldsOf(stored))) {
    const [name, action] = [trimText(key, 120), trimText(value, 20)]
    if (name && isPermissionAction(action)) table.set(name, action)
  }
  const addMissing = (names: readonly string[], action: PermissionAction) => {
    for (const name of names) if (name && !table.has(name)) table.set(name, action)
  }
  const own = await namesOf(listSkillDirsUnderRoot(resolveSkillRootPath()))
  // One of the user's own takes the place of a skill of the program that has the same name.
  const builtin = (await namesOf(listBuiltinSkillDirs())).filter((name) => !own.includes(name))
  addMissing(builtin, 'allow')
  addMissing(
    own.toSorted((a, b) => a.localeCompare(b)),
    'ask',
  )
  addMissing(documentSkills, 'allow')
  return table.size ? [...table] : [['*', 'allow']]
}

async function namesOf(folders: readonly string[]): Promise<string[]> {
  return (await Promise.all(folders.map(readSkillDocumentMeta))).map((meta) => meta.name)
}
