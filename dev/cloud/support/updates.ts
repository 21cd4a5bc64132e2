import { createHash } from 'node:crypto'
import { textField, type Routes } from '../server/call.ts'
import type { Objects } from '../notes/objects.ts'
import type { Store, Table } from '../server/store.ts'

export interface Release {
  readonly version: string
  /** The oldest installed version that may take it. */
  readonly minVersion: string
  /** What is new, one item a line. */
  readonly remark: string
  readonly md5: string
  readonly publishDate: number
}

/** Published versions of the program. Without any, the asking version is the newest. */
export class Updates {
  private readonly store: Store
  private readonly objects: Objects
  private readonly releases: Table<Release>

  constructor(store: Store, objects: Objects) {
    this.store = store
    this.objects = objects
    this.releases = store.table('releases')
  }

  /** Publishes a version with its package; `md5` lets a test promise another one. */
  async publish(release: { version: string; remark: string; minVersion?: string; package: string; md5?: string }) {
    await this.objects.put('public', 'releases', packageName(release.version), release.package)
    this.objects.publish('public', 'releases', packageName(release.version))
    return this.releases.set('', release.version, {
      version: release.version,
      minVersion: release.minVersion ?? '0.0.0',
      remark: release.remark,
      md5: release.md5 ?? createHash('md5').update(release.package).digest('hex'),
      publishDate: this.store.stamp(),
    })
  }

  routes(): Routes {
    const history = () =>
      this.releases
        .all('')
        .toReversed()
        .map(({ version, publishDate, remark }) => ({ version, publishDate, des: remark }))
    return {
      '/tavik-api/common/getProductInfoOther': {
        beforeLogin: true,
        handle: (call) => {
          const newest = this.releases.all('').at(-1)
          const installed = textField(call, 'ver')
          return {
            packageVersion: newest?.version ?? installed,
            packageMinVersion: newest?.minVersion ?? installed,
            packageMd5: newest?.md5 ?? '',
            packageUrl: newest ? `${call.origin}/public/releases/${packageName(newest.version)}` : '',
            packageRemark: newest?.remark ?? '',
          }
        },
      },
      '/tavik-api/common/pushSms/getPubHistoryList': { beforeLogin: true, handle: history },
      '/tavik-api/common/deviceInfo/getPcLastUpdateInfo': {
        beforeLogin: true,
        handle: (call) => {
          const release = this.releases.get('', textField(call, 'version')) ?? this.releases.all('').at(-1)
          return { versionName: release?.version ?? '', des: release?.remark ?? '' }
        },
      },
    }
  }
}

const packageName = (version: string) => `strivo-${version}.pkg`
