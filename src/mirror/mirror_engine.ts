/**
 * Makes this computer a screen for notebooks: answers those that look for one, and takes the pictures, the sound and
 * the pen of the one that casts. It knows no window; what happens is told as events.
 */
import type { RemoteInfo } from 'node:dgram'
import { EventEmitter } from 'node:events'
import type { Socket } from 'node:net'
import { hostname, networkInterfaces } from 'node:os'
import { isMac } from '../base/env.ts'
import { fieldsOf } from '../base/is_record.ts'
import { computerAddress, type MirrorEvent, type MirrorTouch } from '../base/mirror.ts'
import { logger } from '../base/node/logger.ts'
import { FrameReader, MirrorFrameFormat } from './frame_reader.ts'
import { MirrorPorts } from './mirror_ports.ts'
import { PageStream } from './page_stream.ts'
import { PcmPlayer } from './pcm_player.ts'
import { isShown } from './picture.ts'
import { isFrom } from './same_address.ts'
import { TcpServer } from './tcp_server.ts'
import { Udpserver } from './udp_server.ts'
import { UsbCasts } from './usb_casts.ts'

/** A notebook that says nothing for so long has gone. */
const keepaliveTimeoutTime = 30_000

export interface MirrorEngineOptions {
  /** Holds adb and the USB watcher. */
  readonly usbFolder: string
  /** The address to listen on; all of this computer when absent. */
  readonly host?: string | undefined
  readonly broadcast?: string | undefined
}

export class MirrorEngine extends EventEmitter<{ event: [MirrorEvent] }> {
  /** The notebook that has started the last cast over the network. */
  private remoteIP: string | undefined
  private clientVersion: number = MirrorFrameFormat.RAW_JPEG
  private isMirror = false
  private casts = 0
  private keepalive: NodeJS.Timeout | undefined
  private streamAddress = ''
  private readonly broadcast: string
  private readonly finder: Udpserver
  private readonly commands: Udpserver
  private readonly frames: TcpServer
  private readonly usbFrames: TcpServer
  private readonly player: PcmPlayer
  private readonly usb: UsbCasts
  private readonly page = new PageStream()
  private readonly readers = new WeakMap<Socket, FrameReader>()

  constructor({ usbFolder, host, broadcast = '255.255.255.255' }: MirrorEngineOptions) {
    super()
    const { FIND_PORT, CMD_PORT, DATA_PORT_TCP, ADB_PORT_TCP } = MirrorPorts
    const messageCb = (bytes: Buffer, sender: RemoteInfo) => this.messageCb(bytes, sender)
    const onMessageCap = (bytes: Buffer, connection: Socket) => this.onMessageCap(bytes, connection)
    this.broadcast = broadcast
    this.finder = new Udpserver(FIND_PORT, messageCb, host)
    this.commands = new Udpserver(CMD_PORT, messageCb, host)
    this.frames = new TcpServer(DATA_PORT_TCP, onMessageCap, { host, accepts: (one) => this.isCurrent(one) })
    // adb connects from this computer, and nobody else may
    this.usbFrames = new TcpServer(ADB_PORT_TCP, onMessageCap, { host: host ?? '127.0.0.1' })
    this.player = new PcmPlayer({
      host,
      accepts: (one) => !this.remoteIP || this.isCurrent(one),
      play: (samples) => this.page.play(samples),
    })
    this.usb = new UsbCasts(usbFolder, () => this.isMirror)
  }

  async start(): Promise<void> {
    this.streamAddress = await this.page.start()
    await Promise.all([this.finder.start(), this.commands.start(), this.frames.start()])
    if (!isMac) {
      this.usbFrames.onSocketConnectionCb(() => this.startUsbCast())
      this.usbFrames.onSocketCloseCb(() => void this.gotoMirrorWaiting())
      await this.usbFrames.start()
      this.usb.start()
    }
    this.tellState()
  }

  /** Ends a cast that still runs, and then everything. */
  async stop(): Promise<void> {
    if (this.isMirror) await this.close()
    clearTimeout(this.keepalive)
    for (const server of [this.finder, this.commands, this.frames, this.usbFrames, this.page]) server.stop()
    this.player.stop_server()
    await this.usb.stop()
  }

  /** The user has had enough. */
  async close(): Promise<void> {
    const told = isMac ? undefined : this.usb.stopCast()
    await this.gotoMirrorWaiting()
    await told
  }

  touch({ x, y, evt }: MirrorTouch): void {
    void this.send({ id: 1000, req: 'touch', data: { x, y, evt } }, this.remoteIP ?? this.broadcast)
  }

  private messageCb(bytes: Buffer, sender: RemoteInfo): void {
    const { id, req, data } = parse(bytes)
    const isStranger = this.remoteIP !== undefined && sender.address !== this.remoteIP
    const { clientVersion, y, action, app } = fieldsOf(data)
    const answer = (content?: object) =>
      void this.finder.sendMsg(JSON.stringify({ id, rsp: req, data: content }), sender.address, sender.port)
    switch (req) {
      case 'findsink':
        if (data) answer(this.describe(clientVersion))
        return
      case 'startcast':
        if (!data) return
        this.startCast(sender.address, Number(clientVersion) || MirrorFrameFormat.RAW_JPEG)
        return answer({
          data_port_ready: true,
          data_port: MirrorPorts.DATA_PORT_TCP,
          protocol_type: 'tcp',
          ip: ownAddress(),
        })
      case 'stopcast':
        if (isStranger) return
        void this.gotoMirrorWaiting()
        return answer()
      case 'keepalive':
        if (isStranger || !this.isMirror) return
        this.waitForKeepalive()
        return answer({})
      case 'magnify':
        if (isStranger || !data) return
        this.emit('event', {
          kind: 'pen',
          y: Number(y) || 0,
          action: Number(action),
          ...(typeof app === 'string' && { app }),
        })
    }
  }

  private describe(clientVersion: unknown): object {
    const { FIND_PORT, TOUCH_PORT, CMD_PORT, DATA_PORT_TCP, AUDIO_PORT_TCP, SERVER_VERSION } = MirrorPorts
    return {
      ip: ownAddress(),
      hostname: hostname(),
      find_port: FIND_PORT,
      touch_port: TOUCH_PORT,
      cmd_port: CMD_PORT,
      data_port_tcp: DATA_PORT_TCP,
      audio_port_tcp: AUDIO_PORT_TCP,
      server_version:
        typeof clientVersion === 'number' && clientVersion < SERVER_VERSION ? clientVersion : SERVER_VERSION,
    }
  }

  private startCast(address: string, clientVersion: number): void {
    this.remoteIP = address
    this.clientVersion = clientVersion
    this.usbFrames.disconnect()
    for (const server of [this.frames, this.player]) server.disconnect((one) => !this.isCurrent(one))
    this.gotoMirrorSink()
    this.waitForKeepalive()
  }

  /** The notebook on the cable is the only one now: strokes must not reach the one that was cast before. */
  private startUsbCast(): void {
    this.remoteIP = undefined
    this.clientVersion = MirrorFrameFormat.RAW_JPEG
    clearTimeout(this.keepalive)
    this.frames.disconnect()
    this.gotoMirrorSink()
  }

  private gotoMirrorSink(): void {
    this.isMirror = true
    void this.player.start_server()
    this.page.startCast(++this.casts)
    this.tellState()
  }

  /** Fulfilled when the notebooks have been told. */
  private gotoMirrorWaiting(): Promise<void> {
    this.isMirror = false
    clearTimeout(this.keepalive)
    this.player.stop_server()
    this.frames.disconnect()
    if (!isMac) this.usbFrames.disconnect()
    this.page.startCast(0)
    this.tellState()
    return this.send({ id: '500000067', rsp: 'kickout' }, this.broadcast)
  }

  private waitForKeepalive(): void {
    clearTimeout(this.keepalive)
    this.keepalive = setTimeout(() => void this.gotoMirrorWaiting(), keepaliveTimeoutTime)
  }

  private onMessageCap(bytes: Buffer, connection: Socket): void {
    let reader = this.readers.get(connection)
    if (!reader) {
      reader = new FrameReader({
        format: () => this.clientVersion,
        onPicture: (picture) => this.drawImageCap(picture),
        answer: (text) => connection.write(text),
      })
      this.readers.set(connection, reader)
    }
    reader.read(bytes)
  }

  private drawImageCap(picture: Buffer): void {
    if (isShown(picture)) this.page.show(picture)
  }

  private isCurrent(connection: Socket): boolean {
    return this.remoteIP !== undefined && isFrom(connection, this.remoteIP)
  }

  private send(message: object, address: string): Promise<void> {
    return this.finder.sendMsg(JSON.stringify(message), address, MirrorPorts.CMD_PORT)
  }

  private tellState(): void {
    this.emit('event', { kind: 'state', cast: this.isMirror ? this.casts : 0, stream: this.streamAddress })
  }
}

/** Left out of an answer when there is none. */
const ownAddress = (): string | undefined => computerAddress(networkInterfaces()) || undefined

/** Anybody may send anything to these ports. */
function parse(bytes: Buffer): Readonly<Record<string, unknown>> {
  try {
    const { data, ...message } = fieldsOf(JSON.parse(bytes.toString('utf8')))
    return { ...message, ...(typeof data === 'object' && data !== null && { data }) }
  } catch {
    logger.info('[mirror] a datagram that is no JSON was dropped')
    return {}
  }
}
