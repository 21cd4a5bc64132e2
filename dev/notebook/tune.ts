const RATE = 16_000
export const PART_SECONDS = 0.1
const NOTE_SECONDS = 0.5
/** In Hz; a song that every child knows. */
const NOTES = [262, 262, 392, 392, 440, 440, 392]

/** Sound as a notebook sends it, a tenth of a second in each part. */
export function* tune(): Generator<Buffer> {
  for (let start = 0; start < NOTES.length * NOTE_SECONDS * RATE; start += PART_SECONDS * RATE) {
    const samples = Int16Array.from({ length: PART_SECONDS * RATE }, (_none, place) => {
      const time = (start + place) / RATE
      const note = NOTES[Math.floor(time / NOTE_SECONDS)] ?? 0
      return 9000 * Math.sin(2 * Math.PI * note * time) * (1 - (time % NOTE_SECONDS) / NOTE_SECONDS)
    })
    yield Buffer.from(samples.buffer)
  }
}
