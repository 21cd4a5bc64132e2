import { expect, test } from 'vitest'
import { IPCServer } from '../../../../base/ipc/ipc_server.ts'
import type { ParentPipe } from '../../../../base/ipc/parent_pipe.ts'
import { requestStructuredHistoryRendererCapture } from './renderer_capture.ts'

test('the page that shows the note is asked first; only its own answer counts', async () => {
  let hear = (_message: unknown) => undefined as unknown
  const pipe: ParentPipe = {
    on: (_event, listener) => void (hear = listener as typeof hear),
    send(message) {
      const { data: request } = JSON.parse(message) as { data: { requestId: string; noteId: string } }
      for (const answer of [{ requestId: 'another' }, { noteId: 'another' }, { active: true, captured: true }])
        hear({
          event: 'note_history_pre_sync_response',
          data: { ...request, active: false, captured: false, ...answer },
        })
    },
  }
  const server = new IPCServer(pipe)
  server.start()
  const answer = await requestStructuredHistoryRendererCapture('n1', server)
  expect(answer).toEqual({ active: true, captured: true })
})
