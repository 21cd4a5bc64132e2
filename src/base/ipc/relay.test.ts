import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { expect, test } from 'vitest'
import { type AppEvents } from '../event/app_event.ts'
import { EventEmitter } from '../event/event_emitter.ts'
import type { IpcEnvelope } from './envelope.ts'
import { IPCCentre } from './ipc_centre.ts'
import { IPCClient, type WindowPort } from './ipc_client.ts'

/** A main process with its centre and client, and windows that can be closed. */
function program() {
  const bus = new EventEmitter<AppEvents>()
  const fromWindow = new Map<string, (windowId: number, payload: unknown) => void>()
  const toWindow = new Map<string, (payload: unknown) => void>()
  const centre = new IPCCentre(bus).useWindows({
    on: (channel, handler) => void fromWindow.set(channel, handler),
    send: (id, channel, payload) => toWindow.get(`${id} ${channel}`)?.(payload),
  })
  const requests: unknown[] = []
  bus.on('CENTRE_MSG_REQUEST', (text) => requests.push(JSON.parse(text)))
  centre.start()
  const client = (kind: 'renderer' | 'preload', id: number) => {
    const port: WindowPort = {
      send: (channel, payload) => fromWindow.get(channel)?.(id, payload),
      on: (channel, handler) => void toWindow.set(`${id} ${channel}`, handler),
    }
    return started(new IPCClient({ kind, port }))
  }
  const fromCore = (message: unknown) => void bus.emit('CENTRE_MSG_DISTRIBUTE', message)
  return { centre, requests, fromCore, client, main: started(new IPCClient({ kind: 'main', bus })) }
}

function started(client: IPCClient): IPCClient {
  client.start()
  return client
}

const downloaded = JSON.stringify({ event: 'note_downloaded', data: { noteId: 'n1' } } satisfies IpcEnvelope)

test('the main process hears a core event first, then the pages in order; bridges only while no page listens', () => {
  const { main, client, fromCore } = program()
  const heard: string[] = []
  const [bridge, pageTwo, pageOne] = [client('preload', 1), client('renderer', 2), client('renderer', 1)]
  bridge.on('note_downloaded', () => heard.push('bridge'))
  fromCore(downloaded)
  pageTwo.on('note_downloaded', ({ noteId }) => heard.push(`page 2 ${noteId}`))
  pageOne.on('note_downloaded', () => heard.push('page 1'))
  main.on('note_downloaded', () => heard.push('main'))
  fromCore(downloaded)
  expect(heard.splice(0)).toEqual(['bridge', 'main', 'page 2 n1', 'page 1'])

  pageOne.only('note_downloaded', () => heard.push('page 1 alone'))
  main.off('note_downloaded')
  fromCore(downloaded)
  expect(heard.splice(0)).toEqual(['page 1 alone'])

  pageTwo.offAll('note_downloaded')
  fromCore(downloaded)
  main.on('note_downloaded', () => heard.push('main again'))
  fromCore(downloaded)
  expect(heard).toEqual(['bridge', 'main', 'main again', 'bridge'])
})

test('a new start of the core empties all subscriptions', () => {
  const { centre, main, client, fromCore } = program()
  const heard: string[] = []
  for (const one of [main, client('renderer', 1), client('preload', 2)]) one.on('sync_note_pwd', () => heard.push('x'))
  centre.start()
  fromCore({ event: 'sync_note_pwd', data: '' })
  expect(heard).toEqual([])
})

test('a broken message or a throwing handler stops neither the relay nor the client', () => {
  const { main, client, fromCore, requests } = program()
  const heard: unknown[] = []
  main.on('sync_note_pwd', (text) => {
    heard.push(text)
    throw new Error('made by the test')
  })
  for (const broken of ['{"event":', 'null', '{"data":1}', undefined]) fromCore(broken)
  fromCore('{"event":"sync_note_pwd","data":"a"}')
  fromCore('{"event":"sync_note_pwd"}')
  expect(heard).toEqual(['a', undefined])
  client('renderer', 3).send('download_note', { noteType: '10', id: 'n1' })
  main.send('search_next')
  expect(requests).toEqual([{ event: 'download_note', data: { noteType: '10', id: 'n1' } }, { event: 'search_next' }])
})

test('only the main process can run the centre', () => {
  expect(() => new IPCCentre(new EventEmitter<AppEvents>()).start()).toThrow('must run in the main process')
})

test('a core survives broken text on its pipe and a handler that throws', async () => {
  const core = spawn(
    process.execPath,
    [
      '--input-type=module',
      '-e',
      `const { ipcServer } = await import(${JSON.stringify(new URL('ipc_server.ts', import.meta.url).href)})
       ipcServer.on('download_note', ({ id }) => { if (id === 'bad') throw new Error('made by the test') })
       ipcServer.on('download_note', ({ id }) => ipcServer.send('note_downloaded', { noteId: id }))
       ipcServer.send('server_ready', '')`,
    ],
    { stdio: ['ignore', 'ignore', 'ignore', 'ipc'] },
  )
  try {
    expect(await once(core, 'message')).toEqual(['{"event":"server_ready","data":""}', undefined])
    for (const text of ['{"event":', 'null', envelope('bad'), envelope('good')]) core.send(text)
    expect(await once(core, 'message')).toEqual(['{"event":"note_downloaded","data":{"noteId":"good"}}', undefined])
  } finally {
    core.kill()
  }
})

const envelope = (id: string) => JSON.stringify({ event: 'download_note', data: { id } })
