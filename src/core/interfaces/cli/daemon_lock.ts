/** Keeps daemons apart. */
import { dirname, join } from 'node:path'
import { isLocked } from '../../../base/node/file_lock.ts'
import { getSessionFilePath } from '../../../base/node/session_store.ts'

const inToolFolder = (name: string) => join(dirname(getSessionFilePath('cli')), name)

/** Its holder runs the core on the tool's data. */
export const dataLockPath = (): string => inToolFolder('daemon.lock')
/** Its holder is about to replace the running daemon. */
export const successorLockPath = (): string => inToolFolder('successor.lock')
/** Its holder is a client that starts a daemon. */
export const startLockPath = (): string => inToolFolder('start.lock')

/** Whether a daemon runs that may not answer yet, or no more, or a successor is about to. */
export const isDaemonAbout = (): boolean => isLocked(dataLockPath()) || isLocked(successorLockPath())
