import { expect, onTestFinished, test } from 'vitest'
import { startCloud } from '../../dev/cloud/cloud.ts'
import { startVirtualDisplay, startWindowManager } from '../../dev/drive/virtual_desktop.ts'
import { isFirstInstance } from './shell/instance.ts'
import { ProgramProcess } from './testing/program_process.ts'

test('a second start before the first has made its windows only waits for them', async () => {
  const cloud = await startCloud()
  onTestFinished(() => cloud.close())
  const screen = await startVirtualDisplay()
  onTestFinished(() => screen.close())
  const program = new ProgramProcess(cloud.url)
  onTestFinished(() => program.remove())
  const { userId } = cloud.control.createAccount({ mobile: '13800000001', password: 'secret1' })
  program.writeFile('offline_info', JSON.stringify(cloud.control.logIn({ userId })))
  program.setVariable('STRIVO_HEADLESS', undefined)
  program.setVariable('DISPLAY', screen.display)

  program.start()
  await expect.poll(() => program.exists('instance.key')).toBe(true)
  expect(await isFirstInstance(program.folders.cacheRoot, () => {})).toBe(false)
  // the browser starts only where a window manager runs
  const manager = await startWindowManager(screen.display)
  onTestFinished(() => manager.close())
  await expect.poll(() => program.windows().catch(String)).toEqual(['main'])
})
