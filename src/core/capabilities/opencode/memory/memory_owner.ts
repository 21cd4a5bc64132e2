import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { KeyedQueue } from '../../../../base/async.ts'
import { fieldsOf } from '../../../../base/is_record.ts'
import { renameWhenFree, writeWholeFile } from '../../../../base/node/whole_file.ts'
import { bareName } from '../../../../base/outside_names.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { LOCAL_MEMORY_DIRECTORY_NAME, ownerMarkOf, readMemoryOwner } from './memory_files.ts'

const changes = new KeyedQueue()

/**
 * Whether the memory in this root is the present user's. What somebody has told the assistant is no business of the next
 * account on this computer: it is put aside until that user comes back. Where that fails, the memory is off.
 */
export async function bringOwnMemory(root: string): Promise<boolean> {
  try {
    await changes.run(root, () => changeOver(root, UserContext.getInstance().userId))
    return true
  } catch (error) {
    assistantLogger.error('[opencode-chat] the memory of another account is still in place', error)
    return false
  }
}

/** A memory that bears no name yet is the present user's. */
async function changeOver(root: string, userId: string): Promise<void> {
  const folder = join(root, LOCAL_MEMORY_DIRECTORY_NAME)
  const asideOf = (user: string) => `${folder}-of-${bareName(user)}`
  const owner = await readMemoryOwner(root)
  if (owner === userId) return
  if (owner) await renameWhenFree(folder, asideOf(owner))
  await renameWhenFree(asideOf(userId), folder).catch((error: unknown) => {
    // There is none of a user who is new here.
    if (fieldsOf(error).code !== 'ENOENT') throw error
  })
  await mkdir(folder, { recursive: true })
  await writeWholeFile(ownerMarkOf(root), userId)
}
