/** Every user of a computer reaches its loopback address, so a server there asks whose program is calling. */
import { readFile } from 'node:fs/promises'
import type { Socket } from 'node:net'
import { fieldsOf } from '../is_record.ts'

/** The kernel's lists of connections; the second one has the programs that reach IPv4 addresses through IPv6. */
const TABLES = ['/proc/self/net/tcp', '/proc/self/net/tcp6']
/** Stands before an IPv4 address in the second list. */
const IPV4_IN_IPV6 = '0000000000000000FFFF0000'
/** A list that changes while it is read can miss a line. */
const LOOKS = 3
const ROOT = 0

const known = new WeakSet<Socket>()

/**
 * Whether the program at the other end of a connection to 127.0.0.1 runs as the user of this process, or as root. Of
 * one that has hung up the kernel no longer knows it: it counts as a stranger's. Only Linux tells; elsewhere all pass.
 */
export async function isFromOwnUser(socket: Socket): Promise<boolean> {
  if (process.platform !== 'linux' || known.has(socket)) return true
  const isOwn = await askKernel(socket).catch(() => false) // too many open files, perhaps by a stranger's doing
  if (isOwn) known.add(socket)
  return isOwn
}

async function askKernel({ remoteAddress, remotePort, localAddress, localPort }: Socket): Promise<boolean> {
  const ends = [hexEnd(remoteAddress, remotePort), hexEnd(localAddress, localPort)] as const
  for (let look = 0; look < LOOKS; look++) {
    for (const path of TABLES) {
      const table = await readTable(path)
      // without /proc this system tells as little as any other; one without IPv6 lacks the second list only
      if (table === undefined && path === TABLES[0]) return true
      const owner = ownerIn(table ?? '', ...ends)
      if (owner !== undefined) return owner === ROOT || owner === process.geteuid?.()
    }
  }
  return false
}

/** The user id of the socket that connects `from` with `to`. The kernel shows a closed one as user 0 without inode. */
function ownerIn(table: string, from: string, to: string): number | 'closed' | undefined {
  for (const line of table.split('\n')) {
    const [, local, remote, , , , , user, , inode] = line.trim().replaceAll(IPV4_IN_IPV6, '').split(/\s+/)
    if (local === from && remote === to) return inode === '0' ? 'closed' : Number(user)
  }
  return undefined
}

/** "127.0.0.1" and 80 as "0100007F:0050". */
function hexEnd(address = '', port = 0): string {
  const hex = (value: number, digits: number) => value.toString(16).toUpperCase().padStart(digits, '0')
  const bytes = address.replace('::ffff:', '').split('.').map(Number)
  return `${bytes
    .map((byte) => hex(byte, 2))
    .toReversed()
    .join('')}:${hex(port, 4)}`
}

async function readTable(path: string): Promise<string | undefined> {
  try {
    return await readFile(path, 'utf8')
  } catch (error) {
    if (fieldsOf(error)['code'] === 'ENOENT') return undefined
    throw error
  }
}
