import { beforeEach, expect, test } from 'vitest'
import { computed } from 'vue'
import config from '../../../base/config.ts'
import { fakeBridge } from '../testing/fake_bridge.ts'
import { useStore } from './app_store.ts'

beforeEach(() => fakeBridge.reset())

const USER = { detail: { userId: 'u1', userToken: 't-1', refreshToken: 'r-1', secret: 's-1', sn: 'n' } }

test('what must outlive the page does, and the view follows every change', () => {
  const store = useStore()
  const shown = computed(() => `${store.filterData.type} ${store.userId} ${store.activeMenu}`)
  store.updateListType(3)
  store.asyncUpdateUser(USER)
  store.updateActiveMenu('notes')
  expect(shown.value).toBe('3 u1 notes')
  expect(JSON.parse(localStorage.getItem('filterData') ?? '')).toMatchObject({ type: 3, order: 1, show: 1 })
  expect(localStorage.getItem('main_active_menu_v1')).toBe('notes')
})

test('the tokens of the stored user are protected, and read back through the one door', () => {
  const store = useStore()
  store.asyncUpdateUser(USER)
  expect(localStorage.getItem('userInfo')).not.toMatch(/t-1|r-1|s-1/)
  expect(JSON.parse(localStorage.getItem('userInfo') ?? '')).toMatchObject({ detail: { userId: 'u1', sn: 'n' } })
  store.removeUser()
  store.asyncGetUser()
  expect(store.userInfo).toEqual(USER)
})

test('the main process hears which list is on screen, but not of the assistant', () => {
  const store = useStore()
  store.updateActiveScheduleMenu('nimble')
  store.updateActiveMenu('schedule')
  store.updateActiveMenu('mentra')
  expect(fakeBridge.sentOn('set_sync')).toEqual([{ event: 'nimble' }, { event: 'nimble' }])
})

test('cloud space is kept from good answers only', async () => {
  const store = useStore()
  fakeBridge.onCloud(config.URL_SETTINGS.getUserStorageCapacityV2, () => ({ code: 200, data: { total: '1.5' } }))
  await store.getUsedStorage()
  fakeBridge.onCloud(config.URL_SETTINGS.getUserStorageCapacityV2, () => ({ code: 500 }))
  await store.getUsedStorage()
  expect(store.usedStorageInfo).toEqual({ total: '1.5' })
})
