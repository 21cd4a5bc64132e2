/** Starts one agent server: on another port when one is taken, in the next serve root when it dies or stays silent. */
import { randomBytes } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { removeLeftover } from '../../../../../base/node/whole_file.ts'
import {
  buildMissingOpencodeExecutableMessage,
  resolveOpencodeExecutable,
} from '../../common/path/executable_resolver.ts'
import {
  type ServeRootCandidate,
  buildOpencodeServeRuntimeCandidates,
  persistOpencodeServeRuntimeFailure,
  persistOpencodeServeRuntimeSuccess,
} from '../../common/path/opencode_serve_runtime_root.ts'
import { collectRuntimeRootCandidates } from '../../common/path/runtime_path_resolver.ts'
import {
  OPENCODE_MISSING_SERVER_MESSAGE,
  assertOpencodePlatformSupported,
} from '../../common/platform/platform_support.ts'
import { resetIncompleteOpencodeRuntimeDependencyCache } from '../../common/runtime_dependency_cache.ts'
import { type ServerSetup, prepareServerEnvironment } from './server_environment.ts'
import { chooseServerPort } from './server_ports.ts'
import { OpencodePreListeningStartError, ServerProcess } from './server_process.ts'
import { endLeftoverServerRuns } from './server_processes.ts'

export const OPENCODE_SERVER_START_TIMEOUT_MS = readStartTimeout(process.env.OPENCODE_SERVER_START_TIMEOUT_MS)
const OPENCODE_SERVER_START_RETRY_LIMIT = 5
const PORT_CLASH = /Failed to start server on port\s+\d+|EADDRINUSE|address already in use/i
const NO_SERVER = /^No agent server for /m
/** A shorter key is a word such as "none", whose masking would garble the output. */
const SHORTEST_SECRET = 8

export type OpencodeServer = ServerProcess & {
  /** The serve root. */
  readonly runtimeRoot: string
  readonly executablePath: string
  readonly executableVersion: string
  readonly runtimeCandidateName: string
  readonly runtimeCandidateSource: ServeRootCandidate['source']
}

export interface LaunchOptions {
  readonly searchRoots?: readonly string[]
  readonly choosePort?: (used: ReadonlySet<number>) => Promise<number>
  readonly startTimeoutMs?: number
}

interface ServerLaunch extends ServerSetup, LaunchOptions {
  readonly runtimeRoot: string
  /** Gives the start up. */
  readonly signal: AbortSignal
}

export async function startOpencodeServer(launch: ServerLaunch): Promise<OpencodeServer> {
  const { runtimeRoot, logger, searchRoots = collectRuntimeRootCandidates() } = launch
  assertOpencodePlatformSupported()
  const entry = resolveOpencodeExecutable({ roots: searchRoots })?.path
  if (!entry) throw new Error(buildMissingOpencodeExecutableMessage())
  await endLeftoverServerRuns(runtimeRoot, logger)
  const logStateFailure = (error: unknown) => logger.warn('[opencode-chat] serve root state not written', error)
  let lastError: unknown
  for (const candidate of await buildOpencodeServeRuntimeCandidates(runtimeRoot)) {
    try {
      const server = await startInServeRoot(launch, entry, candidate.root)
      await persistOpencodeServeRuntimeSuccess(candidate).catch(logStateFailure)
      return Object.assign(server, {
        runtimeRoot: candidate.root,
        executablePath: entry,
        executableVersion: candidate.name,
        runtimeCandidateName: candidate.name,
        runtimeCandidateSource: candidate.source,
      })
    } catch (error) {
      if (!(error instanceof OpencodePreListeningStartError)) throw error
      if (NO_SERVER.test(error.outputTail)) throw new Error(OPENCODE_MISSING_SERVER_MESSAGE, { cause: error })
      lastError = error
      const { reason, exitCode, outputTail } = error
      const failure = { reason, exitCode, stdoutTail: outputTail, stderrTail: outputTail }
      await persistOpencodeServeRuntimeFailure(candidate, failure).catch(logStateFailure)
      logger.warn('[opencode-chat] server did not start in this serve root', {
        ...candidate,
        reason,
        mentionsMigration: /database migration|sqlite-migration/i.test(outputTail),
        hasDatabase: existsSync(join(candidate.root, 'data', 'opencode', 'opencode.db')),
      })
    }
  }
  throw lastError
}

async function startInServeRoot(launch: ServerLaunch, entry: string, serveRoot: string): Promise<ServerProcess> {
  const { config, builtinProvider, cwd, runtimeRoot, signal, logger } = launch
  const { choosePort = chooseServerPort, startTimeoutMs = OPENCODE_SERVER_START_TIMEOUT_MS } = launch
  await resetIncompleteOpencodeRuntimeDependencyCache(join(serveRoot, 'config'), logger)
  // A server that was ended during its own start leaves a lock, for which the next one would wait a minute.
  await removeLeftover(join(serveRoot, 'state', 'opencode', 'locks'))
  // Without a password every program on this computer could run commands through the server.
  const password = randomBytes(24).toString('hex')
  const env = await prepareServerEnvironment(launch, serveRoot, password)
  const authorization = `Basic ${btoa(`opencode:${password}`)}`
  const keys = [builtinProvider, ...Object.values(config.provider)].map(({ options }) => options.apiKey)
  const secrets = [password, ...keys].filter((secret) => secret.length >= SHORTEST_SECRET)
  const common = { entry, cwd, env, runtimeRoot, authorization, secrets, startTimeoutMs, signal, logger }
  const usedPorts = new Set<number>()
  for (let attempt = 1; ; attempt++) {
    const port = await choosePort(usedPorts)
    usedPorts.add(port)
    const skills = { skillPaths: config.skills.paths, skillNames: Object.keys(config.permission.skill) }
    logger.info('[opencode-chat] starting server', { port, attempt, serveRoot, ...skills })
    try {
      return await ServerProcess.start({ ...common, port })
    } catch (error) {
      if (!(error instanceof Error) || !PORT_CLASH.test(error.message)) throw error
      // A plain error: another serve root would not help.
      if (attempt === OPENCODE_SERVER_START_RETRY_LIMIT) throw new Error(error.message, { cause: error })
      logger.warn('[opencode-chat] port is taken, trying another', { port, attempt })
    }
  }
}

function readStartTimeout(text: string | undefined): number {
  const given = Math.floor(Number(text))
  return Number.isFinite(given) && given >= 5000 ? given : 45_000
}
