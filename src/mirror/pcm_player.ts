/** Takes the notebook's sound: 16-bit samples, 16000 a second, one channel, without any header. */
import type { Socket } from 'node:net'
import { logger } from '../base/node/logger.ts'
import { MirrorPorts } from './mirror_ports.ts'
import { TcpServer } from './tcp_server.ts'

interface PcmPlayerOptions {
  readonly host?: string | undefined
  readonly accepts: (connection: Socket) => boolean
  /** Gets whole samples. */
  readonly play: (samples: Buffer) => void
}

const SAMPLE_BYTES = 2

export class PcmPlayer {
  private readonly server: TcpServer
  private readonly play: (samples: Buffer) => void
  /** The first half of a sample whose second one is still to come. */
  private readonly halves = new Map<Socket, Buffer>()

  constructor({ host, accepts, play }: PcmPlayerOptions) {
    this.play = play
    this.server = new TcpServer(MirrorPorts.AUDIO_PORT_TCP, (bytes, connection) => this.take(bytes, connection), {
      host,
      accepts,
    })
    this.server.onSocketConnectionCb((connection) => {
      connection.setNoDelay(true)
      logger.info('pcm_player client connected:', connection.remoteAddress, connection.remotePort)
    })
    this.server.onSocketCloseCb((connection) => this.halves.delete(connection))
  }

  /** Tries anew each time while the port is taken, by another player for example. */
  start_server(): Promise<void> {
    return this.server.start()
  }

  stop_server(): void {
    this.server.stop()
    this.halves.clear()
  }

  disconnect(isMeant: (connection: Socket) => boolean): void {
    this.server.disconnect(isMeant)
  }

  private take(bytes: Buffer, connection: Socket): void {
    const half = this.halves.get(connection)
    const all = half ? Buffer.concat([half, bytes]) : bytes
    const whole = all.length - (all.length % SAMPLE_BYTES)
    if (whole < all.length) this.halves.set(connection, Buffer.from(all.subarray(whole)))
    else this.halves.delete(connection)
    if (whole) this.play(all.subarray(0, whole))
  }
}
