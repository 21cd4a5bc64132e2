import { isRecord } from '../../../src/base/is_record.ts'
import type { Accounts } from './accounts.ts'
import { recordField, Refusal, text, textField, type Call, type Json, type Routes } from '../server/call.ts'
import type { Objects } from '../notes/objects.ts'
import type { Store } from '../server/store.ts'

const GB = 1024 ** 3
const CAPACITY_GB = 5

/** What an account can see and change of itself: name, phone, reading password, devices, storage. */
export function profileRoutes(accounts: Accounts, objects: Objects, store: Store): Routes {
  const notebooks = store.table<Json>('notebooks')
  const grants = store.table<Json>('tokenGrants')
  const agreements = store.table<Json>('agreements')
  const phoneChanges = new Map<string, string>()
  const ownPwd = (call: Call, field: string) => {
    const { readPwd } = accounts.get(call.userId)
    if (!readPwd) throw new Refusal(601, '未设置阅读密码')
    if (readPwd !== textField(call, field)) throw new Refusal(500, '密码错误')
  }
  const setPwd = (call: Call, readPwd: string) => {
    if (readPwd && !/^[0-9a-f]{32}$/.test(readPwd)) throw new Refusal(500, '密码格式错误')
    accounts.change(call.userId, { readPwd })
  }

  return {
    '/tavik-api/user/getUserDetail': (call) => {
      const { userId, userName, userPhoto, loginMobile } = accounts.get(call.userId)
      return { detail: { userId, userName, userPhoto, loginMobile } }
    },
    '/tavik-api/user/updateUserInfo': (call) => {
      accounts.change(call.userId, { userName: text(recordField(call, 'detail'), 'userName') })
    },
    '/tavik-api/user/updateUserPhoto': (call) => {
      accounts.change(call.userId, { userPhoto: textField(call, 'photo') })
    },
    '/tavik-api/user/checkOldMobile': (call) => {
      const { loginMobile } = accounts.get(call.userId)
      if (textField(call, 'oldMobile') !== loginMobile) throw new Refusal(500, '手机号与当前账号不一致')
      accounts.checkCode(loginMobile, textField(call, 'code'))
      const tempToken = crypto.randomUUID()
      phoneChanges.set(call.userId, tempToken)
      return { tempToken }
    },
    '/tavik-api/user/updateNewMobile': (call) => {
      const mobile = textField(call, 'mobile')
      if (phoneChanges.get(call.userId) !== textField(call, 'tempToken')) throw new Refusal(500, '请先验证原手机号')
      if (accounts.byMobile(mobile)) throw new Refusal(700005, '该手机号已被使用')
      accounts.checkCode(mobile, textField(call, 'code'))
      phoneChanges.delete(call.userId)
      accounts.change(call.userId, { loginMobile: mobile })
    },

    '/tavik-api/note/jmq/getNoteReadPwd': (call) => {
      const { readPwd } = accounts.get(call.userId)
      if (!readPwd) throw new Refusal(601, '未设置阅读密码')
      return { readPwd }
    },
    '/tavik-api/note/jmq/addNoteReadPwd': (call) => {
      if (accounts.get(call.userId).readPwd) throw new Refusal(500, '已设置阅读密码')
      setPwd(call, textField(call, 'readPwd'))
    },
    '/tavik-api/note/jmq/updateNoteReadPwd': (call) => {
      ownPwd(call, 'oldReadPwd')
      setPwd(call, textField(call, 'newReadPwd'))
    },
    '/tavik-api/note/jmq/deleteNoteReadPwd': (call) => {
      ownPwd(call, 'readPwd')
      setPwd(call, '')
    },
    '/tavik-api/note/jmq/v2/findNoteReadPwd': (call) => {
      const { loginMobile } = accounts.get(call.userId)
      if (textField(call, 'mobile') !== loginMobile) throw new Refusal(500, '手机号与当前账号不一致')
      accounts.checkCode(loginMobile, textField(call, 'code'))
      setPwd(call, textField(call, 'readPwd'))
    },

    '/tavik-api/note/storageCapacity/getUserStorageCapacityV2': ({ userId }) => {
      const used = {
        bookshelf: sizes(store, 'books', userId, '0'),
        office: sizes(store, 'books', userId, '1'),
        postStation: sizes(store, 'filePort', userId, undefined, 'size'),
        other: sizes(store, 'drive', userId),
      }
      const totalVal = Object.values(used).reduce((sum, size) => sum + size, 0)
      const shown = Object.entries(used).flatMap(([name, size]) => [
        [name, withUnit(size)],
        [`${name}Val`, size],
      ])
      const residue = Math.max(0, CAPACITY_GB * GB - totalVal)
      return { total: inGb(totalVal), totalVal, ...(Object.fromEntries(shown) as object), residue }
    },
    '/tavik-api/common/userStoragePackage/getEffectiveByUserId': () => ({
      storageVolume: CAPACITY_GB,
      expirationDate: -1,
    }),
    '/tavik-api/note/storageCapacity/getStorageCapacity': ({ userId }) => ({ used: objects.usedBytes(userId) }),

    '/tavik-api/common/deviceInfo/getLoginHistory': ({ userId }) => notebooks.all(userId),
    '/tavik-api/common/chatToken/grantActivateStatus': ({ userId }) => grants.get(userId, 'grant') ?? null,
    '/tavik-api/common/chatToken/grant': ({ userId }) => {
      if (grants.get(userId, 'grant')) throw new Refusal(500, '已领取')
      grants.set(userId, 'grant', { userId, createTime: store.stamp() })
    },
    '/tavik-api/common/userfeedback/agreeProtocol': (call) => {
      const [module, version] = [textField(call, 'module'), textField(call, 'version')]
      agreements.set(call.userId, module, { module, version, url: textField(call, 'url'), createTime: store.stamp() })
    },
    '/tavik-api/common/userfeedback/getAgreeProtocols': ({ userId }) => agreements.all(userId),
  }
}

/** Bytes of the live files that a table lists, of one side of the shelf if given. */
function sizes(store: Store, table: string, userId: string, sourceFrom?: string, field = 'fileSize'): number {
  return store
    .table(table)
    .all(userId)
    .filter(isRecord)
    .filter((file) => !file.status && (sourceFrom === undefined || text(file, 'sourceFrom', '0') === sourceFrom))
    .reduce((sum, file) => sum + (Number(file[field]) || 0), 0)
}

const inGb = (bytes: number) => (bytes / GB).toFixed(2)
const withUnit = (bytes: number) => (bytes < GB ? `${(bytes / 1024 ** 2).toFixed(2)}MB` : `${inGb(bytes)}GB`)
