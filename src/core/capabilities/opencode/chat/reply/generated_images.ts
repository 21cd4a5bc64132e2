/** Pictures that a tool returned inline become files of the workspace. */
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { ToolPart } from '@redizozeza-ai/sdk/v2/client'
import { errorMessage } from '../../../../../base/error_message.ts'
import { fieldsOf } from '../../../../../base/is_record.ts'
import { parseJson } from '../../../../../base/read_values.ts'
import { assistantLogger } from '../../common/assistant_logger.ts'
import { createUnderFreeName } from '../../common/path/file_placement.ts'
import { trimText } from '../../common/text_utils.ts'
import { formatOrvelWorkspaceFileTimestamp } from '../../workspace/orvel_workspace.ts'
import { GENERATED_IMAGE_LINE } from './generated_files.ts'

const SMALLEST_BASE64 = 32
/** Of the first bytes, in hexadecimal digits. */
const SIGNATURES: readonly [RegExp, string][] = [
  [/^89504e470d0a1a0a/, 'png'],
  [/^ffd8ff/, 'jpg'],
  [/^52494646.{8}57454250/, 'webp'],
  [/^474946383[79]61/, 'gif'],
]

export function isImageGenerationToolOutputPart({ tool, callID, state }: ToolPart): boolean {
  const { tool: innerTool, name } = fieldsOf(state.input)
  const names = [tool, innerTool ?? name].map((one) => trimText(one, 120).toLowerCase())
  return names.includes('image_generation') || (names[0] === 'invalid' && callID.startsWith('ig_'))
}

/** The line that tells of the saved picture; empty when the part brought none or it could not be saved. */
export async function persistImageGenerationToolOutputPart(part: ToolPart, outputDir = ''): Promise<string> {
  const output = part.state.status === 'completed' ? part.state.output : ''
  const image = isImageGenerationToolOutputPart(part) ? parseImageGenerationOutputImage(output) : undefined
  if (!image) return ''
  const ids = { sessionId: part.sessionID, partId: part.id }
  if (!outputDir) {
    assistantLogger.warn('[opencode-chat] image_generation 结果未保存：缺少 OrvelWorkspace 写入目录', ids)
    return ''
  }
  try {
    await mkdir(outputDir, { recursive: true })
    const uri = pathToFileURL(await writeNewFile(outputDir, image)).href
    assistantLogger.info('[opencode-chat] image_generation 结果已保存到 OrvelWorkspace', { ...ids, uri })
    return `${GENERATED_IMAGE_LINE}\n${uri}`
  } catch (error) {
    const details = { ...ids, outputDir, error: errorMessage(error) }
    assistantLogger.warn('[opencode-chat] image_generation 结果保存失败', details)
    return ''
  }
}

interface Image {
  readonly bytes: Buffer
  readonly extension: string
}

function writeNewFile(folder: string, { bytes, extension }: Image): Promise<string> {
  const path = join(folder, `generated-image-${formatOrvelWorkspaceFileTimestamp()}.${extension}`)
  return createUnderFreeName(path, (free) => writeFile(free, bytes, { flag: 'wx' }))
}

function parseImageGenerationOutputImage(output: string): Image | undefined {
  const json = parseJson(output)
  if (json === undefined) return detectGeneratedImage(output)
  const { result, image, data, b64_json: encoded, output: inner } = fieldsOf(json)
  const { result: innerResult, image: innerImage } = fieldsOf(inner)
  return [result, image, data, encoded, innerResult, innerImage].map(detectGeneratedImage).find(Boolean)
}

function detectGeneratedImage(value: unknown): Image | undefined {
  const text = typeof value === 'string' ? value.replace(/^\s*data:image\/[^;,]+;base64,/, '').replace(/\s+/g, '') : ''
  if (text.length < SMALLEST_BASE64) return undefined
  const head = Buffer.from(text.slice(0, SMALLEST_BASE64), 'base64').toString('hex')
  const extension = SIGNATURES.find(([signature]) => signature.test(head))?.[1]
  return extension ? { bytes: Buffer.from(text, 'base64'), extension } : undefined
}
