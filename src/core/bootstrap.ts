/** The desktop core. Its modules may open the user's stores, so they load only once the runtime context is complete. */
export async function startCoreServices(): Promise<void> {
  const [{ startHttpServer }, { registerCoreEvents }, { registerCoreIpcEvents }] = await Promise.all([
    import('./interfaces/http/server/http_server.ts'),
    import('./interfaces/events/index.ts'),
    import('./interfaces/ipc/index.ts'),
  ])
  startHttpServer()
  registerCoreEvents()
  registerCoreIpcEvents()
}

/** The command-line daemon: nobody sends it messages. */
export async function startCliCoreServices(): Promise<void> {
  const [{ startHttpServer }, { registerCoreEvents }] = await Promise.all([
    import('./interfaces/http/server/http_server.ts'),
    import('./interfaces/events/index.ts'),
  ])
  startHttpServer()
  registerCoreEvents()
}
