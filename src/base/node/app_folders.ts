import { createHash } from 'node:crypto'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { systemAppData } from '../app_data.ts'

export interface PortRange {
  readonly first: number
  readonly last: number
}

/** Everything on this machine that one running copy of the program calls its own. */
export interface AppFolders {
  /** the application-data folder that holds `cacheRoot` */
  readonly appData: string
  /** the per-machine folder: settings, session, and below it users, data, books and logs */
  readonly cacheRoot: string
  readonly temp: string
  readonly corePorts: PortRange
  readonly transferPort: number
  readonly agentPorts: PortRange
  /** where a local socket of this name listens: a named pipe on Windows, a socket file elsewhere */
  socketPath(name: string): string
}

type Environment = Readonly<Record<string, string | undefined>>

/**
 * Finds the folders, sockets and ports of the running copy.
 *
 * `APPDATA` names the application-data folder. `STRIVO_TEMP` makes a copy of its own: its temporary folder lies
 * there, and its ports and sockets differ from those of every other copy. The main process hands both to its
 * children (`childEnvironment`), so all processes of one copy agree.
 */
export function appFolders(env: Environment = process.env, platform: string = process.platform): AppFolders {
  const appData = env.APPDATA || systemAppData(env, platform, env.HOME || homedir())
  const ownTemp = env.STRIVO_TEMP
  const temp = ownTemp || tmpdir()
  const mark = ownTemp ? createHash('sha256').update(`${appData}\n${temp}`).digest() : undefined
  return {
    appData,
    cacheRoot: join(appData, 'strivo'),
    temp,
    ...ports(mark?.readUInt32LE(0)),
    socketPath(name) {
      const ownName = mark ? `${name}-${mark.toString('hex', 0, 6)}` : name
      if (platform === 'win32') return `\\\\.\\pipe\\${ownName}`
      const path = join(temp, `${name}.sock`)
      return Buffer.byteLength(path) <= SOCKET_PATH_BYTES ? path : join(tmpdir(), `${ownName}.sock`)
    },
  }
}

/** What a child process needs in its environment to belong to the same copy. */
export function childEnvironment(folders: AppFolders, env: Environment = process.env): Record<string, string> {
  return { APPDATA: folders.appData, ...(env.STRIVO_TEMP ? { STRIVO_TEMP: env.STRIVO_TEMP } : {}) }
}

/** The application-data folder of a core that was started without being told one. */
export function coreAppData(env: Environment = process.env): string {
  return env.APPDATA || env.HOME || homedir()
}

/** The system takes no longer path for a socket file. */
export const SOCKET_PATH_BYTES = 103

/** A copy of its own looks for ports from another start, below the range that Linux uses for outgoing connections. */
function ports(mark: number | undefined): Pick<AppFolders, 'corePorts' | 'transferPort' | 'agentPorts'> {
  if (mark === undefined)
    return {
      corePorts: { first: 46588, last: 46688 },
      transferPort: 46587,
      agentPorts: { first: 46090, last: 46580 },
    }
  const first = 10_000 + (mark % 2_200) * 10
  return {
    transferPort: first,
    corePorts: { first: first + 1, last: first + 101 },
    agentPorts: { first: first + 102, last: first + 592 },
  }
}
