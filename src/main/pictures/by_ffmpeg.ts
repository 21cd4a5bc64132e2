import { mkdtemp, readFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileArgument, runHarmonyFfmpeg } from '../../base/node/harmony_ffmpeg.ts'
import { removeLeftover } from '../../base/node/whole_file.ts'

export async function toPng(path: string, pixels?: number): Promise<Uint8Array> {
  const folder = await mkdtemp(join(tmpdir(), 'strivo-picture-'))
  try {
    const png = join(folder, 'picture.png')
    await write('toPng', [path], `format=rgba${pixels ? `,scale=${pixels}:${pixels}` : ''}`, png)
    return await readFile(png)
  } finally {
    await removeLeftover(folder)
  }
}

export const joinPngs = (strips: readonly string[], path: string): Promise<void> =>
  write('joinPngs', strips, strips.length > 1 ? `vstack=inputs=${strips.length}` : 'null', path)

/** The content tells the format of a source, and a "%" in a name is no pattern for the names of many. */
function write(label: string, sources: readonly string[], filter: string, target: string): Promise<void> {
  const inputs = sources.flatMap((path) => ['-f', 'image2pipe', '-i', fileArgument(path)])
  const output = ['-frames:v', '1', '-c:v', 'png', '-f', 'image2', '-update', '1', fileArgument(target)]
  return runHarmonyFfmpeg(['-y', ...inputs, '-filter_complex', filter, ...output], label)
}
