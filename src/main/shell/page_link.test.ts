import { setImmediate as turn } from 'node:timers/promises'
import { expect, test } from 'vitest'
import type { Session } from './cdp.ts'
import { Channels, type PageEvent } from './channels.ts'
import { PageLink } from './page_link.ts'

test('a document gets no answer before the browser has taken note of it, for its storage would stay empty', async () => {
  const channels = new Channels()
  channels.handle('echo', (_event, text) => text)
  const nobody = { session: {} as Session, event: {} as PageEvent, folder: '', onShell: () => {} }
  const link = new PageLink({ token: 'key', channels, ...nobody })
  link.context = 1
  const announce = (id: string) => link.receive(1, JSON.stringify(['send', 0, 'shell:document', [id]]))

  await announce('earlier')
  const answers: unknown[] = []
  const answered = link.answerSync('key\n["echo",["a"],"new"]').then((answer) => answers.push(answer))
  await turn()
  expect(answers).toEqual([])
  await announce('new')
  await answered
  expect(answers).toEqual(['[true,"a"]'])
})

test('a long answer arrives when no file can be written for it', async () => {
  const channels = new Channels()
  const text = 'x'.repeat(50_000)
  channels.handle('read', () => text)
  const sent: { arguments: { value: string }[] }[] = []
  const session = { tell: (_method: string, call: (typeof sent)[0]) => sent.push(call) } as unknown as Session
  const page = { session, event: {} as PageEvent, folder: '/nowhere/at/all', onShell: () => {} }
  const link = new PageLink({ token: 'key', channels, ...page })
  link.context = 1
  await link.receive(1, JSON.stringify(['call', 7, 'read', []]))
  expect(JSON.parse(sent[0]?.arguments[1]?.value ?? '')).toEqual(['answer', 7, text])
})
