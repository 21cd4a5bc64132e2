/** Remembers an installation over the restart that belongs to it. */
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { fieldsOf, isRecord } from '../../base/is_record.ts'
import { logger } from '../../base/node/logger.ts'
import { readWholeFile, writeWholeFile } from '../../base/node/whole_file.ts'
import { userDataFolder } from '../program_files.ts'
import type { UpdateInfo } from './update_client.ts'

export interface InstalledVersion {
  readonly from_version: string
  readonly target_version: string
}

export class InstallMarker {
  private readonly path: string
  private readonly executablePath: string

  constructor(path = join(userDataFolder(), 'silent-updater-pending-install.json'), executablePath = process.execPath) {
    this.path = path
    this.executablePath = executablePath
  }

  /** An installation goes on without its marker; only its confirmation is missing then. */
  async save({ version, files, path }: UpdateInfo, currentVersion: string): Promise<void> {
    const marker = {
      targetVersion: version,
      currentVersion,
      expectedExecutablePath: this.executablePath,
      downloadedAt: new Date().toISOString(),
      files,
      path,
    }
    try {
      await writeWholeFile(this.path, JSON.stringify(marker, undefined, 2))
      logger.info('[SilentUpdater] install marker saved', this.path, version)
    } catch (error) {
      logger.error('[SilentUpdater] save install marker failed', error)
    }
  }

  /** The installation that this start confirms. A marker that is not confirmed stays for the next one. */
  async confirm(currentVersion: string): Promise<InstalledVersion | undefined> {
    const marker = await this.read()
    if (!marker) return undefined
    const { targetVersion, currentVersion: formerVersion, expectedExecutablePath: expected } = marker
    const isSamePath = !expected || isSameText(expected, this.executablePath)
    const details = JSON.stringify({ ...marker, files: undefined, path: undefined, currentVersion, isSamePath })
    if (!targetVersion || targetVersion !== currentVersion || !isSamePath) {
      logger.info('[SilentUpdater] previous update install not confirmed on launch', this.path, details)
      return undefined
    }
    logger.info('[SilentUpdater] previous update install confirmed on launch', this.path, details)
    await this.remove()
    return { from_version: typeof formerVersion === 'string' ? formerVersion : '', target_version: currentVersion }
  }

  private async read(): Promise<Readonly<Record<string, unknown>> | undefined> {
    try {
      const bytes = await readWholeFile(this.path)
      if (!bytes) return undefined
      const marker: unknown = JSON.parse(bytes.toString('utf8'))
      if (!isRecord(marker)) throw new TypeError('no record')
      return fieldsOf(marker)
    } catch (error) {
      logger.error('[SilentUpdater] read install marker failed', error)
      await this.remove()
      return undefined
    }
  }

  private async remove(): Promise<void> {
    await rm(this.path, { force: true }).catch((error: unknown) => {
      logger.error('[SilentUpdater] the install marker stays', error)
    })
  }
}

/** Some file systems do not tell letter cases apart. */
const isSameText = (a: unknown, b: string): boolean => typeof a === 'string' && a.toLowerCase() === b.toLowerCase()
