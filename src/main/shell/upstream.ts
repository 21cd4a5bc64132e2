/** Connections to a host on the internet: direct, or through the proxy that the user has set. */
import { once } from 'node:events'
import { type Socket, connect, isIP } from 'node:net'

export interface Upstream {
  readonly type: 'http' | 'socks'
  readonly host: string
  readonly port: number
  readonly username?: string
  readonly password?: string
}

const SOCKS_VERSION = 5
const NO_LOGIN = 0
const PASSWORD_LOGIN = 2
const TO_CONNECT = 1
const IPV4 = 1
const NAME = 3
const IPV6 = 4
/** No proxy's answer to a request for a connection is longer. */
const LONGEST_ANSWER_BYTES = 65_536

/** `signal` gives the attempt up, and ends the connection that it made. */
export async function connectUpstream(
  upstream: Upstream | undefined,
  host: string,
  port: number,
  signal: AbortSignal,
): Promise<Socket> {
  const socket = connect({ host: upstream?.host ?? host, port: upstream?.port ?? port, signal })
  socket.on('error', () => {}) // whoever uses the socket sees it close
  await once(socket, 'connect')
  if (!upstream) return socket
  try {
    if (upstream.type === 'http') await passHttpProxy(socket, upstream, host, port)
    else await passSocksProxy(socket, upstream, host, port)
    return socket
  } catch (error) {
    socket.destroy()
    throw error
  }
}

export function basicLogin({ username = '', password = '' }: Upstream): string | undefined {
  return username || password ? `Basic ${Buffer.from(`${username}:${password}`).toString('base64')}` : undefined
}

async function passHttpProxy(socket: Socket, upstream: Upstream, host: string, port: number): Promise<void> {
  const target = `${isIP(host) === 6 ? `[${host}]` : host}:${port}`
  const login = basicLogin(upstream)
  socket.write(
    `CONNECT ${target} HTTP/1.1\r\nHost: ${target}\r\n${login ? `Proxy-Authorization: ${login}\r\n` : ''}\r\n`,
  )
  const answer = await readUntil(socket, (bytes) => {
    const end = bytes.indexOf('\r\n\r\n')
    return end < 0 ? undefined : end + 4
  })
  const status = /^HTTP\/1\.\d (\d{3})/.exec(answer.toString('latin1'))?.[1]
  if (status !== '200') throw new Error(`The proxy answers ${status ?? 'nothing sensible'}`)
}

async function passSocksProxy(socket: Socket, upstream: Upstream, host: string, port: number): Promise<void> {
  const { username = '', password = '' } = upstream
  const logins = username || password ? [NO_LOGIN, PASSWORD_LOGIN] : [NO_LOGIN]
  socket.write(Uint8Array.of(SOCKS_VERSION, logins.length, ...logins))
  const [, login] = await readUntil(socket, () => 2)
  if (login === PASSWORD_LOGIN) {
    const [name, secret] = [Buffer.from(username), Buffer.from(password)]
    socket.write(Uint8Array.of(1, name.length, ...name, secret.length, ...secret))
    const [, refusal] = await readUntil(socket, () => 2)
    if (refusal !== 0) throw new Error('The proxy refuses the user name or password')
  } else if (login !== NO_LOGIN) throw new Error('The proxy wants a login that is not known here')

  const name = Buffer.from(host)
  // the proxy looks names up, so that nothing about them leaves this machine another way
  const target = isIP(host) === 4 ? [IPV4, ...host.split('.').map(Number)] : [NAME, name.length, ...name]
  socket.write(Uint8Array.of(SOCKS_VERSION, TO_CONNECT, 0, ...target, port >> 8, port & 255))
  const answer = await readUntil(socket, socksAnswerLength)
  if (answer[1] !== 0) throw new Error(`The proxy does not reach ${host}:${port} (${answer[1]})`)
}

function socksAnswerLength(bytes: Buffer): number | undefined {
  if (bytes.length < 5) return undefined
  const kind = bytes[3]
  const address = kind === IPV4 ? 4 : kind === IPV6 ? 16 : 1 + (bytes[4] ?? 0)
  return 4 + address + 2
}

/** Reads the bytes of one answer; what came after them stays in the socket. */
function readUntil(socket: Socket, lengthOf: (bytes: Buffer) => number | undefined): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    let bytes = Buffer.alloc(0)
    const end = () => {
      socket.off('readable', read).off('error', fail).off('end', closed).off('close', closed)
    }
    const fail = (error: Error) => {
      end()
      reject(error)
    }
    const closed = () => fail(new Error('The proxy hung up'))
    const read = () => {
      for (let part: Buffer | null; (part = socket.read() as Buffer | null);) {
        bytes = Buffer.concat([bytes, part])
        const length = lengthOf(bytes)
        if (length === undefined && bytes.length > LONGEST_ANSWER_BYTES)
          return fail(new Error('The proxy does not end its answer'))
        if (length === undefined || bytes.length < length) continue
        end()
        if (bytes.length > length) socket.unshift(bytes.subarray(length))
        return resolve(bytes.subarray(0, length))
      }
    }
    if (socket.destroyed || socket.readableEnded) return closed()
    socket.on('readable', read).on('error', fail).on('end', closed).on('close', closed)
  })
}
