/*
 * Passes files, texts and links between the devices of a user. A parcel from another device enters
 * through `send`, which stores the bytes of a file, then the item that describes it, and then
 * pushes a message to the user. Clients list, read, save and delete items through the routes; what
 * they save goes straight to `add`, without a push. Both ways meet in `add`, which gives the id
 * and the times and works out the expiry from the user's settings.
 */
import { createCipheriv, createHash, randomBytes } from 'node:crypto'
import { extname } from 'node:path'
import { Constants } from '../../../src/base/constants.ts'
import { newId } from '../notes/notes.ts'
import type { Objects } from '../notes/objects.ts'
import { inDaytime } from '../seed/daytime.ts'
import {
  type Call,
  type Json,
  numberField,
  recordField,
  Refusal,
  type Routes,
  text,
  textField,
} from '../server/call.ts'
import type { Push } from '../server/push.ts'
import type { Store, Table } from '../server/store.ts'

const DAY = 86_400_000
/**
 * The numbers that items carry as `source`. `saveFilePort` takes the number as the client sends
 * it, without this table.
 */
const SOURCE = { wechat: 0, notebook: 1, computer: 2, phone: 3 } as const

export interface StationParcel {
  readonly from: keyof typeof SOURCE
  readonly name: string
  /** Of a file; without it `name` is sent as a text, or from WeChat as a link to `url`. */
  readonly bytes?: Buffer
  /**
   * Read only for a parcel from WeChat that has no bytes.
   */
  readonly url?: string
  /**
   * Without it the parcel counts as made now. The expiry is reckoned from this time.
   */
  readonly createTime?: number
  /** "Windows" or "Mac": which computers fetch it. */
  readonly toDevice?: string
}

/** What the devices of an account hand each other. */
export class FileStation {
  private readonly store: Store
  private readonly objects: Objects
  private readonly push: Push
  private readonly items: Table<Json>
  private readonly settings: Table<Json>

  constructor(store: Store, objects: Objects, push: Push) {
    this.store = store
    this.objects = objects
    this.push = push
    this.items = store.table('filePort')
    this.settings = store.table('userSettings')
  }

  /** Stores what another device sends, and tells the computers. */
  async send(userId: string, parcel: StationParcel): Promise<Json> {
    const { from, name, bytes, toDevice, createTime = this.store.stamp() } = parcel
    // The file is stored before `add` runs, so a failed upload leaves no item that points to
    // nothing.
    const item = this.add(userId, {
      name,
      size: bytes?.length ?? 0,
      source: SOURCE[from],
      createTime,
      ...(bytes ? await this.keepFile(userId, from, name, bytes) : textFields(parcel)),
    })
    // This runs after the item is stored, so a computer that asks for the `fileId` at once finds
    // it. `JSON.stringify` drops `toDevice` when it is undefined.
    const content = JSON.stringify({ msgType: 'filePort', fileId: item.fileId, title: name, userId, toDevice })
    this.push.send(userId, { content })
    return item
  }

  routes(): Routes {
    // Items store only the path of a download. The origin is added to a copy for each answer, so a
    // stored item stays usable when the cloud is reached under another host or port. Items without
    // such a path pass unchanged.
    const withAddress = (call: Call, item: Json) => {
      const params = item.paramsJSON as Json
      const download_url = text(params, 'download_url')
      return download_url ? { ...item, paramsJSON: { ...params, download_url: call.origin + download_url } } : item
    }
    return {
      '/tavik-api/common/iot/getFilePortList': (call) => {
        // Pages count from 1 here: page 2 of size 20 takes the items 20 to 39.
        const [page, size] = [numberField(call, 'page', 1), numberField(call, 'pageSize', 20)]
        const beginTime = numberField(call, 'beginTime')
        // The comparison is strict, so a client that sends the largest `updateTime` it knows does
        // not get that item again. The list is reversed before it is cut into pages.
        const list = this.items
          .all(call.userId)
          .filter((item) => Number(item.updateTime) > beginTime)
          .toReversed()
          .slice((page - 1) * size, page * size)
        return { list: list.map((item) => withAddress(call, item)), sysTime: this.store.now() }
      },
      '/tavik-api/common/iot/getFilePortDetail': (call) => {
        const item = this.items.get(call.userId, textField(call, 'fileId'))
        if (!item) throw new Refusal(500, '文件不存在')
        return withAddress(call, item)
      },
      '/tavik-api/common/iot/saveFilePort': (call) =>
        this.add(call.userId, {
          name: textField(call, 'name'),
          size: numberField(call, 'size'),
          source: numberField(call, 'source'),
          serviceIdentifier: textField(call, 'serviceIdentifier'),
          paramsJSON: recordField(call, 'params'),
        }),
      '/tavik-api/common/iot/deleteFilePort': (call) => {
        const fileId = textField(call, 'fileId')
        // Unlike the drive's delete calls, this one refuses an id that it does not know.
        if (!this.items.get(call.userId, fileId)) throw new Refusal(500, '文件不存在')
        this.items.delete(call.userId, fileId)
      },
      '/tavik-api/common/iot/clearFilePort': ({ userId }) => {
        for (const item of this.items.all(userId)) this.items.delete(userId, text(item, 'fileId'))
      },
      '/tavik-api/user/settings/getUserSettings': ({ userId }) => this.settings.get(userId, 'settings') ?? {},
      '/tavik-api/user/settings/saveFilePortSetting': (call) => {
        // The value is a number of days. It applies to items added from now on, as `add` fixes the
        // expiry when it stores an item.
        this.settings.set(call.userId, 'settings', { fileportExpire: numberField(call, 'fileportExpire') })
      },
    }
  }

  /**
   * `fields` is spread last and so wins over the values made here. `updateTime` is a fresh stamp
   * even when `createTime` lies in the past, so a backdated parcel still counts as new for
   * `beginTime`. With 7 days the expiry is `createTime` + 604,800,000 ms; 0 stands for no expiry.
   */
  private add(userId: string, fields: Json): Json {
    const createTime = Number(fields.createTime) || this.store.stamp()
    const days = Number(this.settings.get(userId, 'settings')?.fileportExpire) || 0
    const fileId = newId()
    return this.items.set(userId, fileId, {
      fileId,
      userId,
      createTime,
      updateTime: this.store.stamp(),
      expireTime: days ? createTime + days * DAY : 0,
      ...fields,
    })
  }

  /** WeChat's files lie enciphered on its own host, all others among the user's objects. */
  private async keepFile(userId: string, from: StationParcel['from'], name: string, bytes: Buffer): Promise<Json> {
    // `extname` keeps the dot, which `slice(1)` removes: "a.docx" gives `docx`, and a name without
    // an extension gives an empty type.
    const type = extname(name) === '.pic' ? 'jpg' : extname(name).slice(1) // as WeChat calls its pictures
    // The name comes from the content, so equal bytes with the same extension share one name
    // whatever the file was called. A `.pic` file keeps that ending here, though its type says
    // `jpg`.
    const objectName = createHash('md5').update(bytes).digest('hex').toUpperCase() + extname(name)
    if (from !== 'wechat') {
      const dir = (Constants.imgReg as readonly string[]).includes(type) ? 'image' : 'attachment'
      await this.objects.put(userId, dir, objectName, bytes)
      if (dir === 'image') {
        // The thumbnail is the whole picture, not a scaled one. It lies under `public` and is
        // published, while the file itself stays among the user's own objects.
        await this.objects.put('public', dir, `thumbnail_${objectName}`, bytes)
        this.objects.publish('public', dir, `thumbnail_${objectName}`)
      }
      return { serviceIdentifier: 'oss', paramsJSON: { objectName, docType: type, dir } }
    }
    // AES-256 takes a key of 32 bytes, and 12 bytes is the usual length of a GCM nonce. Both are
    // drawn anew for each file and reach the receiver in `paramsJSON`, without which the stored
    // bytes cannot be read.
    const [key, iv] = [randomBytes(32), randomBytes(12)]
    await this.objects.put('public', 'weixin', objectName, createCipheriv('aes-256-gcm', key, iv).update(bytes))
    this.objects.publish('public', 'weixin', objectName)
    return {
      serviceIdentifier: 'WxStdSendMsg.WxStdSendFile',
      paramsJSON: {
        type,
        download_url: `/public/weixin/${objectName}`,
        key_base64: key.toString('base64'),
        iv_base64: iv.toString('base64'),
      },
    }
  }
}

/**
 * A text is its own `name`. Its `objectName` is made up afresh and no object is stored under it.
 */
const textFields = ({ from, name, url }: StationParcel): Json =>
  from === 'wechat'
    ? { serviceIdentifier: 'WxStdSendMsg.WxStdSendUrl', paramsJSON: { title: name, url } }
    : { serviceIdentifier: 'text', paramsJSON: { content: name, objectName: `${newId()}.link` } }

const HOUR = 3_600_000

/** Something from each kind of device, worth looking at. */
export async function seedStation(
  station: FileStation,
  userId: string,
  now: number,
  asset: (name: string) => Buffer,
): Promise<void> {
  // `hours` is the age of a parcel. The parcels stand oldest first because they are sent in this
  // order; 4.9 puts the link six minutes after the document at 5.
  const parcels: readonly (StationParcel & { hours: number })[] = [
    { hours: 26, from: 'notebook', name: '读《考工记》札记.png', bytes: asset('kaogong_1.png') },
    { hours: 22, from: 'notebook', name: '天有时，地有气，材有美，工有巧。合此四者，然后可以为良。' },
    { hours: 7, from: 'phone', name: '雨里的济川桥.jpg', bytes: asset('covered_bridge.jpg') },
    { hours: 5, from: 'wechat', name: '印厂的纸样说明.docx', bytes: asset('contract.docx') },
    { hours: 4.9, from: 'wechat', name: '一座桥修了一百年', url: 'https://example.org/bridge' },
    { hours: 3, from: 'computer', name: '第三章二校样.pdf', bytes: asset('bridge.pdf') },
    { hours: 1, from: 'phone', name: '纸样在 https://example.org/paper ，先看第四种' },
  ]
  // Each parcel is awaited, so the items are stored one after the other. Rounding is needed
  // because a fraction such as 4.9 may not give whole milliseconds.
  for (const { hours, ...parcel } of parcels)
    await station.send(userId, { ...parcel, createTime: inDaytime(Math.round(now - hours * HOUR)) })
}
