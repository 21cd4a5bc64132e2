import { compileHttpClientOnce, DATA_IN_USE_EXIT } from '../base/node/core_node_options.ts'
import { holdDataFolder } from './platform/runtime/data_lock.ts'
import { UserContext } from './platform/runtime/user_context.ts'
import { loadShutdownSteps } from './shutdown.ts'

/** The desktop core. Its modules may open the user's stores, so they load only once the runtime context is complete. */
export async function startCoreServices(): Promise<void> {
  if (!(await holdDataFolder(UserContext.getInstance().cachePath))) process.exit(DATA_IN_USE_EXIT)
  const [, { startHttpServer }, { registerCoreEvents }, { registerCoreIpcEvents }, { sendWaitingNotes }] =
    await Promise.all([
      openStores(),
      import('./interfaces/http/server/http_server.ts'),
      import('./interfaces/events/index.ts'),
      import('./interfaces/ipc/index.ts'),
      import('./domains/sync/send_waiting_notes.ts'),
    ])
  compileHttpClientOnce()
  startHttpServer()
  registerCoreEvents()
  registerCoreIpcEvents()
  sendWaitingNotes()
  void loadShutdownSteps()
  await (await import('./capabilities/opencode/leftovers.ts')).endAssistantLeftovers()
}

/** The command-line daemon: nobody sends it messages. */
export async function startCliCoreServices(): Promise<void> {
  await openStores()
  const [{ startHttpServer }, { registerCoreEvents }] = await Promise.all([
    import('./interfaces/http/server/http_server.ts'),
    import('./interfaces/events/index.ts'),
  ])
  compileHttpClientOnce()
  startHttpServer()
  registerCoreEvents()
  void loadShutdownSteps()
}

/**
 * Requests read the stores without waiting, so these open before the first one comes. What they mend or upgrade counts
 * at once and is written when there is room: the notes can be read on a full disk too.
 */
async function openStores(): Promise<void> {
  const { withLateWrites } = await import('./platform/dao/stored_state.ts')
  await withLateWrites(openEachStore)
}

async function openEachStore(): Promise<void> {
  const { openNoteStores } = await import('./domains/note/open_note_stores.ts')
  await openNoteStores()
  const [{ openBookStores }, { openScheduleStores }, { openThingsStores }] = await Promise.all([
    import('./domains/book/open_book_stores.ts'),
    import('./domains/schedule/open_schedule_stores.ts'),
    import('./domains/things/open_things_stores.ts'),
  ])
  await Promise.all([openBookStores(), openScheduleStores(), openThingsStores()])
  const { openNoteHistory } = await import('./domains/note/history/runtime.ts')
  openNoteHistory()
  const { openNoteSync } = await import('./domains/note/sync/open_note_sync.ts')
  await openNoteSync()
}
