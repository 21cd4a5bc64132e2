/**
 * Turns a stream of raw bytes into sound without gaps between the pieces. `write` joins the new
 * bytes to a half sample left from before, `toSamples` makes numbers of them, and `play` plans
 * them to start where the last piece ends. The planned sources are remembered, so that
 * `dropScheduled` can silence them when the queue grows too long or the output is closed. After
 * `close` further writes are ignored.
 */
const DEFAULT_SAMPLE_RATE = 16_000
const DEFAULT_CHANNELS = 1
/** The least lead with which sound is planned, so that it has no gaps. */
const DEFAULT_LATENCY_SECONDS = 0.04
/** With more than that the sound would lag behind the picture. */
const MAX_QUEUE_SECONDS = 4

/** Plays 16-bit samples as they come. */
export class PcmOutput {
  private readonly context: BaseAudioContext
  private readonly gain: GainNode
  private readonly scheduled = new Set<AudioBufferSourceNode>()
  /** The first half of a sample. */
  private carried = new Uint8Array()
  /** On the context's clock; 0 while nothing is planned. */
  private nextTime = 0
  private isClosed = false

  constructor(context: BaseAudioContext = new AudioContext()) {
    this.context = context
    this.gain = context.createGain()
    this.gain.connect(context.destination)
  }

  write(bytes: Uint8Array): void {
    if (this.isClosed || !bytes.length) return
    const all = new Uint8Array(this.carried.length + bytes.length)
    all.set(this.carried)
    all.set(bytes, this.carried.length)
    const samples = toSamples(all)
    // Holds one byte or none: of five bytes, four make two samples and the fifth is kept.
    this.carried = all.slice(samples.length * 2)
    if (samples.length) this.play(samples)
  }

  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    this.dropScheduled()
    this.gain.disconnect()
    // An offline context has no `close`, so only a live one is shut down.
    if (!(this.context instanceof AudioContext)) return
    this.context.close().catch((error: unknown) => shell.logger.warn('[mirror] the sound output', error))
  }

  private play(samples: Float32Array<ArrayBuffer>): void {
    const { context } = this
    // A browser may hold a context suspended until the user has acted. The samples are planned
    // without waiting for it to resume.
    if (context instanceof AudioContext && context.state === 'suspended') {
      context.resume().catch((error: unknown) => shell.logger.warn('[mirror] the sound does not play', error))
    }
    const buffer = context.createBuffer(DEFAULT_CHANNELS, samples.length, DEFAULT_SAMPLE_RATE)
    buffer.copyToChannel(samples, 0)
    const soonest = context.currentTime + DEFAULT_LATENCY_SECONDS
    if (this.nextTime > context.currentTime + MAX_QUEUE_SECONDS) {
      this.dropScheduled()
      this.nextTime = soonest
    }
    // After a pause `nextTime` lies in the past. Taking the later of the two restores the lead,
    // while in a steady stream the pieces join end to end.
    this.nextTime = Math.max(this.nextTime, soonest)
    const source = context.createBufferSource()
    source.buffer = buffer
    source.connect(this.gain)
    source.onended = () => this.scheduled.delete(source)
    source.start(this.nextTime)
    this.scheduled.add(source)
    this.nextTime += buffer.duration
  }

  private dropScheduled(): void {
    for (const source of this.scheduled) source.stop()
    this.scheduled.clear()
  }
}

/** From -1 to 1, both reached. */
function toSamples(bytes: Uint8Array<ArrayBuffer>): Float32Array<ArrayBuffer> {
  const view = new DataView(bytes.buffer)
  return Float32Array.from({ length: Math.floor(bytes.length / 2) }, (_none, place) => {
    const value = view.getInt16(place * 2, true)
    // The negative side reaches one step further, so each side has its own divisor: -32,768 and
    // 32,767 become exactly -1 and 1.
    return value < 0 ? value / 32_768 : value / 32_767
  })
}
