import { expect, test } from 'vitest'
import { beforeLogout, logout } from './logout.ts'

test('signing out keeps the next start from signing in, closes what is open, and can be tried again after a failure', () => {
  const steps: string[] = []
  let isBridgeDown = true
  const send = (channel: string) => {
    if (isBridgeDown) throw new Error('no bridge')
    steps.push(channel)
  }
  Object.assign(globalThis, { shell: { send } })
  localStorage.setItem('loginSettings', JSON.stringify({ autologin: true, account: '138' }))
  beforeLogout(() => steps.push('link closed'))

  expect(logout).toThrow('no bridge')
  isBridgeDown = false
  logout()
  logout()
  expect(steps).toEqual(['link closed', 'link closed', 'logout'])
  expect(JSON.parse(localStorage.getItem('loginSettings') ?? '')).toEqual({ autologin: false, account: '138' })
})
