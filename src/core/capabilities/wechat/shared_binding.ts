/** Earlier versions kept one binding for all accounts of a computer. It belongs to the one that has made it. */
import { existsSync } from 'node:fs'
import { mkdir, rename } from 'node:fs/promises'
import { join } from 'node:path'
import { fieldsOf } from '../../../base/is_record.ts'
import { UserContext } from '../../platform/runtime/user_context.ts'
import { readJsonFileForUpdate } from '../opencode/common/json_file.ts'
import { trimText } from '../opencode/common/text_utils.ts'
import { giveSharedWechatSection } from './remote_control_config.ts'
import { resolveWechatAcpRoot, resolveWechatBindingRoot } from './wechat_acp_storage.ts'

const shared = (name: string) => join(resolveWechatAcpRoot(), name)

export const hasSharedBinding = (): boolean => existsSync(shared('token.json'))

/** Within `changeWechatRuntime`. */
export async function giveSharedBinding(): Promise<void> {
  const { desktopUserId } = fieldsOf(await readJsonFileForUpdate(shared('token.json'), {}))
  const owner = trimText(desktopUserId, 120) || UserContext.getInstance().userId
  await giveSharedWechatSection(owner)
  const folder = resolveWechatBindingRoot(owner)
  await mkdir(folder, { recursive: true, mode: 0o700 })
  // the login last: as long as it is here, this is done once more
  for (const name of ['sync-buf.json', 'recent-context.json', 'token.json'])
    if (existsSync(shared(name))) await rename(shared(name), join(folder, name))
}
