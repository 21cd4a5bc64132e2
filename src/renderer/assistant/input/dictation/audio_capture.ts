/** The microphone's sound as the dictation service takes it: 16 kHz, 16 bit, in frames of 80 ms. */
export const SAMPLE_RATE = 16_000
export const FRAME_SAMPLES = 1280
const BLOCK_SAMPLES = 4096

export class DictationAudioCapture {
  private context: AudioContext | undefined
  private rest: Int16Array = new Int16Array()

  /** Hands over each frame as soon as it is full. */
  start(stream: MediaStream, onFrame: (samples: Int16Array) => void): void {
    if (!('AudioContext' in globalThis)) throw new Error('当前环境不支持音频采集')
    const context = new AudioContext()
    this.context = context
    const processor = context.createScriptProcessor(BLOCK_SAMPLES, 1, 1)
    processor.onaudioprocess = ({ inputBuffer }) => {
      const { frames, rest } = cutFrames(this.rest, toPcm(inputBuffer.getChannelData(0), context.sampleRate))
      this.rest = rest
      for (const frame of frames) onFrame(frame)
    }
    context.createMediaStreamSource(stream).connect(processor)
    // a processor without an end runs dry; this one writes silence
    processor.connect(context.destination)
  }

  cleanup(): void {
    const { context } = this
    this.context = undefined
    this.rest = new Int16Array()
    context?.close().catch(() => {}) // it was closed before
  }
}

export function toPcm(samples: Float32Array, rate: number): Int16Array {
  const length = Math.max(1, Math.floor((samples.length * SAMPLE_RATE) / rate))
  return Int16Array.from({ length }, (_none, place) => {
    const value = samples[Math.min(samples.length - 1, Math.floor((place * rate) / SAMPLE_RATE))] ?? 0
    const clamped = Math.max(-1, Math.min(1, value))
    return clamped * (clamped < 0 ? 32_768 : 32_767)
  })
}

export function cutFrames(before: Int16Array, added: Int16Array): { frames: Int16Array[]; rest: Int16Array } {
  const all = new Int16Array(before.length + added.length)
  all.set(before)
  all.set(added, before.length)
  const frames: Int16Array[] = []
  let at = 0
  for (; at + FRAME_SAMPLES <= all.length; at += FRAME_SAMPLES) frames.push(all.slice(at, at + FRAME_SAMPLES))
  return { frames, rest: all.slice(at) }
}
