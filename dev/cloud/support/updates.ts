import { createHash } from 'node:crypto'
import { type Call, textField, type Routes } from '../server/call.ts'
import type { Objects } from '../notes/objects.ts'
import type { Store, Table } from '../server/store.ts'

export interface Release {
  readonly version: string
  /** Older installations are not offered the update. */
  readonly minVersion: string
  /** What is new, one item a line. */
  readonly remark: string
  /** The same at length, as HTML. */
  readonly notes: string
  readonly md5: string
  /** For the program's own updater, in Base64. */
  readonly sha512: string
  readonly size: number
  readonly publishDate: number
}

export interface NewRelease {
  readonly version: string
  readonly remark: string
  readonly notes?: string
  readonly minVersion?: string
  /** The installer's text; a stand-in when left out. */
  readonly package?: string
  /** Zeros behind it, to make it as large as a real one. */
  readonly sizeMb?: number
  readonly md5?: string
  readonly sha512?: string
  readonly publishDate?: number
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

  /** Publishes a version with its package; `md5` and `sha512` let a test promise another one. */
  async publish(release: NewRelease): Promise<Release> {
    const { version, remark, sizeMb = 0 } = release
    const content = Buffer.concat([
      Buffer.from(release.package ?? standInInstaller(version)),
      Buffer.alloc(sizeMb * 1024 * 1024),
    ])
    await this.objects.put('public', 'releases', packageName(version), content)
    this.objects.publish('public', 'releases', packageName(version))
    return this.releases.set('', version, {
      version,
      minVersion: release.minVersion ?? '0.0.0.0',
      remark,
      notes: release.notes ?? `<ul>${remark.replace(/^.*$/gm, '<li>$&</li>')}</ul>`,
      md5: release.md5 ?? createHash('md5').update(content).digest('hex'),
      sha512: release.sha512 ?? createHash('sha512').update(content).digest('base64'),
      size: content.length,
      publishDate: release.publishDate ?? this.store.stamp(),
    })
  }

  /** What the versions so far have brought; the last one is the one that is installed. */
  async publishHistory(): Promise<void> {
    if (this.releases.all('').length) return
    for (const [daysAgo, version, remark, notes] of HISTORY)
      await this.publish({ version, remark, notes, publishDate: Date.now() - daysAgo * DAY_MS })
  }

  routes(): Routes {
    const history = () =>
      this.releases
        .all('')
        .toReversed()
        .map(({ version, publishDate, notes }) => ({ version, publishDate, des: notes }))
    const feed = (call: Call) => {
      const newest = this.releases.all('').at(-1)
      if (!newest) return { version: '0.0.0.0', path: '', files: [] }
      const { version, sha512, size, publishDate } = newest
      const path = `${call.origin}/public/releases/${packageName(version)}`
      return { version, path, files: [{ url: path, size, sha512 }], releaseDate: new Date(publishDate).toISOString() }
    }
    return {
      ...Object.fromEntries(
        CHANNELS.map((channel) => [`/test/releases/${channel}/latest.json`, { open: true, bare: true, handle: feed }]),
      ),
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
          return { versionName: release?.version ?? '', des: release?.notes ?? '' }
        },
      },
    }
  }
}

const packageName = (version: string) => `strivo-${version}.pkg`

const CHANNELS = ['mac/stable', 'win/stable', 'win/win7', 'win/ia32']
const DAY_MS = 86_400_000

/** Writes where a real one writes its log, and waits for nothing. Whatever follows it is never read. */
const standInInstaller = (version: string) => `#!/bin/sh
echo "$(date '+%F %T') installing ${version} $*" >> "\${TMPDIR:-/tmp}/strivo-updater-install.log"
exit 0
`

type HistoryEntry = readonly [daysAgo: number, version: string, remark: string, notes: string]
const HISTORY: readonly HistoryEntry[] = [
  [
    168,
    '5.0.0.5',
    '日历支持重复日程\n修复了长录音拖动时的卡顿',
    '<p><strong>日历</strong></p><ul><li>日程可以按天、周、月、年重复</li><li>周视图可以拖动改时间</li></ul><p>另外修复了长录音拖动时的卡顿。</p>',
  ],
  [
    83,
    '5.0.0.9',
    '思维导图大纲视图\n书架可以按目录整理',
    '<p>1、思维导图</p><p>- 新增大纲视图，两边随时同步</p><p>- 导出图片时保留背景</p><p>2、书架</p><p>- 可以新建目录，把书拖进去</p>',
  ],
  [
    12,
    '5.0.1.0',
    '手写笔记转文字更准\n历史版本可以逐条对比\n离线时也能搜索全部笔记',
    '<p>1、写作笔记</p><p>- 手写转文字重新训练，竖排也能识别</p><p>- 翻页更快</p><p>2、历史版本</p><p>- 可以逐条对比，也可以只恢复其中一段</p><p>3、搜索</p><p>- 离线时也能搜索全部笔记</p>',
  ],
]
