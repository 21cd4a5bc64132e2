import type { MessageListener, MessageMembers } from '../base/bridge_types.ts'
import type { MainMessages } from '../base/page_channels.ts'
import type { MainProcess } from './main_process.ts'

type AnyListener = MessageListener<never>

/** The registrations of one channel. A listener that registered twice is known by its later one. */
interface ChannelListeners {
  readonly all: Set<() => void>
  readonly latest: WeakMap<AnyListener, () => void>
}

export function messageMembers(main: MainProcess): MessageMembers {
  const channels = new Map<keyof MainMessages, ChannelListeners>()

  return {
    exitApp: () => main.send('quit-app'),
    signCoreRequest: (input) => main.ask('core-auth-sign-request', input),
    invoke: (channel, ...args) => main.ask(channel, ...args),
    send: (channel, ...payload) => main.host.send(channel, ...payload.slice(0, 1)),

    on(channel, listener) {
      const own = channels.get(channel) ?? { all: new Set(), latest: new WeakMap() }
      channels.set(channel, own)
      const stop = main.on(channel, (payload) => listener({}, payload))
      const remove = () => {
        stop()
        own.all.delete(remove)
        if (own.latest.get(listener) === remove) own.latest.delete(listener)
      }
      own.all.add(remove)
      own.latest.set(listener, remove)
      return remove
    },
    removeIPCListener(channel, listener) {
      channels.get(channel)?.latest.get(listener)?.()
    },
    removeAllIPCListeners(channel) {
      for (const remove of channels.get(channel)?.all ?? []) remove()
      channels.delete(channel)
    },
  }
}
