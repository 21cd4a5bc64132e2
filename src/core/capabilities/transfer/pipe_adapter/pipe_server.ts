import { timingSafeEqual } from 'node:crypto'
import { once } from 'node:events'
import { createServer, type Server, type Socket } from 'node:net'
import { v1 as uuid } from 'uuid'
import { fieldsOf } from '../../../../base/is_record.ts'
import { msgAddHeader } from '../../../../base/node/message_channels/message_frame.ts'
import type { TransferEndpoint } from '../../../../base/node/transfer_client.ts'
import type { TransferTask } from '../../../../base/transfer.ts'
import { LOG_INF, LOG_WRN } from '../../../platform/logging/core_log.ts'
import { TransferManager } from '../kernel/transfer_manager.ts'
import { WORKER_LIMITS, type WorkerLimits } from '../kernel/workers.ts'
import { CommandReader } from './command_reader.ts'

/**
 * Fulfilled when it listens, elsewhere when the place is taken: all users of a computer share its ports and pipes. Any
 * program can connect, so only commands that carry `token` are obeyed.
 */
export async function startPipeServer(
  endpoint: TransferEndpoint,
  token: string,
  limits = WORKER_LIMITS,
): Promise<{ server: Server; endpoint: TransferEndpoint }> {
  if (!token) throw new Error('the transfer server needs a token')
  const listen = async (place: TransferEndpoint) => {
    const server = createServer((socket) => serve(socket, Buffer.from(token), limits)).listen(place)
    await once(server, 'listening')
    return server
  }
  const server = await listen(endpoint).catch((error: unknown) => {
    LOG_WRN('[transfer] the usual place is taken', error)
    return listen('path' in endpoint ? { path: `${endpoint.path}-${uuid()}` } : { ...endpoint, port: 0 })
  })
  LOG_INF('[transfer] Server: on listening')
  const address = server.address()
  return {
    server,
    endpoint: typeof address === 'string' ? { path: address } : { host: '127.0.0.1', port: address?.port ?? 0 },
  }
}

/** The tasks of a client that has gone run on; their replies are dropped. */
function serve(socket: Socket, secret: Buffer, limits: WorkerLimits): void {
  const clientId = uuid()
  const reader = new CommandReader()
  const manager = new TransferManager((reply) => {
    if (socket.writable) socket.write(msgAddHeader(JSON.stringify(reply)))
  }, limits)
  LOG_INF('[transfer] Server: on connection', clientId)
  socket.on('error', (error) => LOG_WRN('[transfer] connection failed', clientId, error.message))
  socket.on('end', () => LOG_INF('[transfer] Server: on client end', clientId))
  socket.on('data', (chunk: Buffer) => {
    try {
      for (const message of reader.read(chunk)) {
        const { token, ...command } = fieldsOf(message)
        if (!isSame(token, secret)) throw new Error('wrong token')
        const task = command as TransferTask // the manager checks the fields that it uses
        if (command.removeTask === 1) manager.removeTask(task.id)
        else manager.addTask({ ...task, clientId })
      }
    } catch {
      // without the reason: a parser's message quotes what it has read
      LOG_WRN('[transfer] closed a connection that sent no command of this program', clientId)
      socket.destroy()
    }
  })
}

function isSame(token: unknown, secret: Buffer): boolean {
  const given = Buffer.from(typeof token === 'string' ? token : '')
  return given.length === secret.length && timingSafeEqual(given, secret)
}
