import { existsSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import sharp from 'sharp'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { BridgeConstants } from '../../base/bridge_calls.ts'
import { appEvent } from '../../base/event/app_event.ts'
import { appFolders } from '../../base/node/app_folders.ts'
import { type MainContext, provideContext } from '../main_context.ts'
import { Shell } from '../shell/shell.ts'
import { renderWindows } from './render_windows.ts'
import { windowOperations } from './window_operations.ts'
import { removeFolder } from '../../../dev/testing/remove_folder.ts'

const folder = mkdtempSync(join(tmpdir(), 'image-canvas-'))
const answers: unknown[] = []
let shell: Shell

beforeAll(async () => {
  process.env.APPDATA = folder
  const pages = resolve(import.meta.dirname, '../../../dist/renderer')
  shell = await Shell.start({ profile: join(folder, 'profile'), pages, headless: true })
  shell.channels.handle('bridge:start', () => ({ flags: {}, paths: {} }) as BridgeConstants)
  const kindOf = (path: string) => ({ kind: existsSync(path) ? 'file' : 'missing' })
  shell.channels.handle('bridge:fileStatuses', (_event, paths) => (paths as string[]).map(kindOf))
  shell.channels.on('CENTRE_MSG_REQUEST_CLIENT', (_event, message) => answers.push(message))
  const context: MainContext = { shell, folders: appFolders(), args: [], isQuitting: false, quit() {}, restart() {} }
  await windowOperations.register(context)
  await renderWindows.register(context)
  provideContext(context)
})

afterAll(async () => {
  await shell?.quit()
  await removeFolder(folder)
})

test('the hidden canvas answers each job of the core once and closes', async () => {
  const picture = join(folder, '图 #1.png')
  writeFileSync(
    picture,
    await sharp({ create: { width: 30, height: 20, channels: 3, background: 'red' } })
      .png()
      .toBuffer(),
  )
  const turn = (eventId: string, imagePath: string) =>
    appEvent.emit('image_canvas', {
      eventId,
      what: 'imageRotate',
      data: { imagePath, width: 30, height: 20, extname: '.png', outImage: 'out.png' },
    })
  turn('1', picture)
  turn('2', join(folder, 'missing.png'))
  await expect.poll(() => answers).toHaveLength(2)
  expect(answers).toContainEqual({ event: 'canvas2image', data: { event: 'error', eventId: '2' } })
  const good = { event: 'success', eventId: '1', outImage: 'out.png', data: expect.stringMatching(/^data:image\/png/) }
  expect(answers).toContainEqual({ event: 'canvas2image', data: good })
  await expect.poll(() => shell.windows.size).toBe(0)
})
