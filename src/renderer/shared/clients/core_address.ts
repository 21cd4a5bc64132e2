/**
 * Where the core listens now. Asked at every request: a core that was started again may have moved to the next port.
 * A port below the first one that the core may take, or none, counts as the first one.
 */
export function coreAddress(): string {
  return `http://127.0.0.1:${corePort()}`
}

function corePort(): number {
  const { firstCorePort } = shell
  try {
    const port = Number.parseInt(String(shell.port()), 10)
    return port >= firstCorePort ? port : firstCorePort
  } catch (error) {
    console.error('[core_client] cannot read the port', error)
    return firstCorePort
  }
}
