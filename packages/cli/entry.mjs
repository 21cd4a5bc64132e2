/** Hands the arguments from "serve" on to this system's agent server binary, and ends as that does. */
import { spawn } from 'node:child_process'
import { createRequire } from 'node:module'
import { connect } from 'node:net'

const system = `${process.platform === 'win32' ? 'windows' : process.platform}-${process.arch}`
const binary = findBinary()
const args = process.argv.slice(process.argv.indexOf('serve'))
const port = Number(args[args.indexOf('--port') + 1])

const child = spawn(binary, args, { stdio: ['ignore', 'inherit', 'inherit'], windowsHide: true })
for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP']) process.on(signal, () => child.kill(signal))
child.on('error', (error) => {
  console.error(error.message)
  process.exit(1)
})
child.on('exit', (code, signal) => {
  if (signal) {
    process.removeAllListeners(signal)
    process.kill(process.pid, signal)
    return
  }
  if (!code) process.exit(0)
  // The server reports a taken port only as "ServeError"; the core looks for this line.
  const probe = connect(port, '127.0.0.1', () => {
    console.error(`Failed to start server on port ${port}`)
    process.exit(code)
  })
  probe.on('error', () => process.exit(code))
})

function findBinary() {
  try {
    const { resolve } = createRequire(import.meta.url)
    return resolve(`opencode-${system}/bin/opencode${process.platform === 'win32' ? '.exe' : ''}`)
  } catch {
    // the core looks for this line
    console.error(`No agent server for ${system}`)
    process.exit(1)
  }
}
