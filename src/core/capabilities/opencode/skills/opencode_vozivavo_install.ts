import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { HubInstall } from '../../../../base/assistant/assistant_settings.ts'
import { errorMessage } from '../../../../base/error_message.ts'
import { assistantLogger } from '../common/assistant_logger.ts'
import { trimText } from '../common/text_utils.ts'
import { downloadVozivAvoPackage, validateVozivAvoDownloadUrl } from './skill_download.ts'
import { installSkillFromPackage, invalidPackage } from './skill_install.ts'

const CLEANUP_RETRIES = 2

/** Downloads an entry of the skill market, checks it and installs it. Every failure is an answer. */
export async function installVozivAvoSkill(
  request: Readonly<Record<string, unknown>>,
  idleTimeoutMs?: number,
): Promise<HubInstall> {
  const { skillId, version, overwrite, targetName } = request
  const expected = marketText(request.sha256, 80).toLowerCase()
  const hasDigest = expected !== ''
  let url: URL | undefined
  let work: string | undefined
  let outcome: HubInstall
  try {
    url = validateVozivAvoDownloadUrl(request.downloadUrl, hasDigest)
    if (hasDigest && !/^[\da-f]{64}$/.test(expected)) throw new Error('服务端返回的技能包 SHA-256 摘要格式不正确')
    work = await mkdtemp(join(tmpdir(), 'opencode-skillhub-'))
    const packagePath = join(work, 'skill.zip')
    const { sha256, hasZipSignature } = await downloadVozivAvoPackage({ url, packagePath, hasDigest, idleTimeoutMs })
    if (!hasZipSignature) throw new Error('下载内容不是合法的 ZIP 技能包')
    if (hasDigest && expected !== sha256) throw new Error('技能包 SHA-256 摘要不匹配，已取消安装')
    outcome = {
      ...(await installSkillFromPackage({ packagePath, overwrite, targetName: marketText(targetName) })),
      sha256,
    }
  } catch (error) {
    const message = trimText(errorMessage(error), 400)
    const entry = { skillId: marketText(skillId, 200), version: marketText(version, 80), host: url?.host ?? '' }
    assistantLogger.warn('[opencode-skillhub-install] install failed', { ...entry, message })
    outcome = invalidPackage(message || '技能包下载或安装失败')
  }
  try {
    if (work) await rm(work, { recursive: true, force: true, maxRetries: CLEANUP_RETRIES })
    return outcome
  } catch (error) {
    const details = { skillId: marketText(skillId, 200), work, message: trimText(errorMessage(error), 300) }
    assistantLogger.error('[opencode-skillhub-install] cleanup failed after retries', details)
    const warning = outcome.success
      ? '技能可能已安装，但安装临时文件清理失败，请检查临时目录后刷新技能列表'
      : '技能安装失败，且安装临时文件清理失败，请检查临时目录'
    return { ...outcome, cleanupFailed: true, warning }
  }
}

/** The market sends some of its fields as numbers. */
const marketText = (value: unknown, limit = 120): string =>
  trimText(typeof value === 'number' ? String(value) : value, limit)
