/** The serial of this installation, taken from its first plain login link. Later ones with another are refused. */
import { readFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { isRecord } from '../../../../base/is_record.ts'
import { getSessionFilePath } from '../../../../base/node/session_store.ts'
import { writeWholeFile } from '../../../../base/node/whole_file.ts'
import { isFilled } from './ticket.ts'

const getCliRemoteLoginIdentityFilePath = (): string =>
  join(dirname(getSessionFilePath('cli')), 'remote_login_identity.json')

/** Null when there is none; a damaged file counts as that. */
export function loadCliRemoteLoginIdentitySn(path = getCliRemoteLoginIdentityFilePath()): string | null {
  try {
    const stored: unknown = JSON.parse(readFileSync(path, 'utf8'))
    const isWhole = isRecord(stored) && Object.keys(stored).length === 2 && stored['version'] === 1
    return isWhole && isFilled(stored['sn']) ? stored['sn'].trim() : null
  } catch {
    return null
  }
}

export async function saveCliRemoteLoginIdentitySn(
  sn: unknown,
  path = getCliRemoteLoginIdentityFilePath(),
): Promise<void> {
  if (!isFilled(sn)) throw new Error('CLI 稳定 SN 无效')
  await mkdir(dirname(path), { recursive: true })
  const text = JSON.stringify({ version: 1, sn: sn.trim() }, null, 2)
  await writeWholeFile(path, text, { mode: 0o600, isShared: true })
}
