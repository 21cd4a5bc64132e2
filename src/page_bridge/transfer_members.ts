import type { TransferMembers } from '../base/bridge_types.ts'
import type { MainProcess } from './main_process.ts'

interface TaskListeners {
  readonly onMessage: (text: string) => void
  readonly onEnd: (error?: Error) => void
}

/**
 * The page's way to the transfer server. Each reply goes to the listeners of its own task, so that a cancel, or a task
 * of another component, does not cut them off.
 */
export function transferMembers(main: MainProcess): TransferMembers {
  const tasks = new Map<string, TaskListeners>()

  main.on('bridge:transfer-message', (text) => {
    const { what, id } = readReply(text)
    const listeners = tasks.get(id)
    if (what === 'success' || what === 'cancel' || what === 'error') tasks.delete(id)
    listeners?.onMessage(text)
  })
  main.on('bridge:transfer-end', ({ error }) => {
    const interrupted = new Set(tasks.values())
    tasks.clear()
    // many tasks may share one `onEnd`, which is called once
    for (const onEnd of new Set([...interrupted].map((one) => one.onEnd))) {
      if (error === undefined) onEnd()
      else onEnd(new Error(error))
    }
  })

  return {
    transfer(command, onMessage, onEnd) {
      tasks.set(String(command.id), { onMessage, onEnd })
      main.send('bridge:transfer', command)
    },
    cancel(command, onMessage, onEnd) {
      if (!tasks.has(String(command.id))) tasks.set(String(command.id), { onMessage, onEnd })
      main.send('bridge:transfer', command)
    },
  }
}

function readReply(text: string): { what: string; id: string } {
  const reply = JSON.parse(text) as { what?: string; task?: { id?: string | number } }
  return { what: reply.what ?? '', id: String(reply.task?.id) }
}
