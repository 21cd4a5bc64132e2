export interface ConversionProgress {
  /** The whole length and what of it is done, in the converter's own unit. */
  readonly dur: number
  readonly time: number
}

/** Takes what ffmpeg says while it converts, in pieces of any length, and tells how far it is, in milliseconds. */
export function ffmpegProgress(onProgress: (progress: ConversionProgress) => void): (text: string) => void {
  let [dur, unfinished] = [0, '']
  return (text) => {
    const lines = (unfinished + text).split(/[\r\n]/)
    unfinished = lines.pop() ?? ''
    for (const line of lines) {
      const [, label, time = ''] = /(Duration:|time=)\s*([\d:.]+)/.exec(line) ?? []
      if (label === 'Duration:') onProgress({ dur: (dur = milliseconds(time)), time: 0 })
      if (label === 'time=') onProgress({ dur, time: milliseconds(time) })
    }
  }
}

function milliseconds(time: string): number {
  const parts = time.split(':').map((part) => Number(part) || 0)
  const [hours = 0, minutes = 0, seconds = 0] = parts
  return parts.length === 3 ? Math.round(1000 * (3600 * hours + 60 * minutes + seconds)) : 0
}
