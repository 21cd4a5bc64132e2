/** Keeps what others have written into a file: the server lets the agent write over it without having read it. */
import { existsSync } from 'node:fs'
import { fileStamp } from '../skills/skill_files.ts'

export interface Call {
  readonly tool: string
  readonly sessionID: string
}

/** By session and file: the file as the agent has last read or written it. */
const seen = new Map<string, string>()
const keyOf = ({ sessionID }: Call, path: string): string => `${sessionID} ${path}`

/** Throws the refusal that the model reads. */
export function assertSeen(call: Call, path: unknown): void {
  if (call.tool !== 'write' || typeof path !== 'string' || !existsSync(path)) return
  if (seen.get(keyOf(call, path)) !== fileStamp(path))
    throw new Error(
      '没有写入：这个文件已经存在，而你还没有读取它现在的内容。先用 read 读取，保留用户写下的内容，再写入。',
    )
}

export function markSeen(call: Call, path: unknown): void {
  if (typeof path === 'string' && ['read', 'write', 'edit'].includes(call.tool))
    seen.set(keyOf(call, path), fileStamp(path))
}
