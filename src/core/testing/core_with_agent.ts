/** A core for tests (`script` of `startCore`) whose agent runs the command in `AGENT_COMMAND` at SIGUSR2. */
import { createRuntimeBootstrap } from '../capabilities/opencode/chat/runtime/runtime_bootstrap.ts'
import { assistantLogger } from '../capabilities/opencode/common/assistant_logger.ts'
import { BUILTIN_RUNTIME_PROXY_PLACEHOLDER_BASE_URL } from '../capabilities/opencode/common/builtin_provider.ts'
import { runScriptedTurn } from './agent_harness.ts'

// Comes before the import below, which runs the core in this same process: with no listener,
// SIGUSR2 ends a process, so a signal during the start would too. A failed command is printed
// instead of becoming an unhandled rejection.
process.on('SIGUSR2', () => void runCommand().catch((error: unknown) => console.error(error)))
await import('../index.ts')

async function runCommand(): Promise<void> {
  const bootstrap = createRuntimeBootstrap({
    getActivePendingCount: () => 0,
    logger: assistantLogger,
    onRuntimeDisposed: () => {},
    onRuntimeReady: () => {},
    resolveBuiltinRuntimeBaseURL: () => BUILTIN_RUNTIME_PROXY_PLACEHOLDER_BASE_URL,
  })
  // The command is read when the signal comes, so it has to be in this process's environment by
  // then.
  const args = { command: process.env.AGENT_COMMAND, description: 'waits' }
  await runScriptedTurn(await bootstrap.ensureRuntime(), [{ tool: 'bash', args }])
}
