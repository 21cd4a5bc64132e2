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
