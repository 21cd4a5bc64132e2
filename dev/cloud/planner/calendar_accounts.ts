/*
 * Makes, lists and deletes the accounts with which a user's devices subscribe to the calendar.
 * They lie in one table under the user; the answer to a new one carries a user name, a password
 * and an address, of which the record keeps only the id inside the user name.
 */
import { randomInt } from 'node:crypto'
import { Refusal, type Routes, textField } from '../server/call.ts'
import type { Store, Table } from '../server/store.ts'

interface CalendarAccount {
  readonly id: string
  /** The device that subscribes. */
  readonly space: string
  readonly createTime: number
  /** When the device last read the calendar. */
  readonly updateTime?: number
}

/**
 * The letters l and o, which look like digits, are missing. The other 24 can all be drawn, as
 * randomInt stays below its limit.
 */
const LETTERS = 'abcdefghijkmnpqrstuvwxyz'

/** Devices that subscribe to the calendar. Each has a password of its own, which is told once and not kept. */
export class CalendarAccounts {
  private readonly store: Store
  private readonly accounts: Table<CalendarAccount>

  constructor(store: Store) {
    this.store = store
    this.accounts = store.table('calendarAccounts')
  }

  save(userId: string, account: CalendarAccount): void {
    this.accounts.set(userId, account.id, account)
  }

  routes(): Routes {
    return {
      '/tavik-api/calendar/schedule/getAccountList': (call) =>
        this.accounts.all(call.userId).toSorted((a, b) => b.createTime - a.createTime),
      '/tavik-api/calendar/schedule/saveAccount': (call) => {
        const space = textField(call, 'space')
        if (!space) throw new Refusal(400, '缺少设备名')
        const createTime = this.store.now()
        // A stamp serves as the id: user 7 with stamp 1500 gets the user name 7_1500.
        const id = String(this.store.stamp())
        this.save(call.userId, { id, space, createTime })
        return { username: `${call.userId}_${id}`, password: devicePassword(), url: `${call.origin}/caldav/` }
      },
      '/tavik-api/calendar/schedule/deleteAccount': (call) => {
        const id = textField(call, 'id')
        if (!this.accounts.get(call.userId, id)) throw new Refusal(500, '账号不存在')
        this.accounts.delete(call.userId, id)
        return null
      },
    }
  }
}

/**
 * Four groups of four letters joined by hyphens, 19 characters in all, such as
 * abcd-efgh-ijkm-npqr.
 */
const devicePassword = (): string =>
  Array.from({ length: 4 }, () => Array.from({ length: 4 }, () => LETTERS[randomInt(LETTERS.length)]).join('')).join(
    '-',
  )
