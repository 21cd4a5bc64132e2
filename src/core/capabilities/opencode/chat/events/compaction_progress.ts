import type { TurnStream } from '../turn/turn_stream.ts'

const COMPACTION_PROGRESS_MESSAGE_BY_STAGE = {
  create: '正在创建上下文压缩任务…',
  process: '正在压缩上下文…',
  replay: '正在恢复压缩前的请求…',
  prune: '正在整理较早的工具输出…',
  done: '上下文压缩完成，继续生成回复…',
  fail: '上下文压缩失败，尝试继续处理当前请求…',
}

/** Tells the user that the agent is shortening a conversation that has outgrown the model. */
export class CompactionProgress {
  isActive = false
  private readonly stream: TurnStream
  private readonly emitted = new Set<string>()

  constructor(stream: TurnStream) {
    this.stream = stream
  }

  /** Once for each stage and `subject`, the id of a message or part. */
  emit(stage: keyof typeof COMPACTION_PROGRESS_MESSAGE_BY_STAGE, subject = ''): void {
    const key = `${stage}:${subject}`
    if (stage === 'done' || stage === 'fail') this.isActive = false
    if (this.emitted.has(key)) return
    this.emitted.add(key)
    if (stage === 'create' || stage === 'process') this.isActive = true
    const phase = stage === 'fail' ? 'waiting' : 'thinking'
    this.stream.emitProgress('step', COMPACTION_PROGRESS_MESSAGE_BY_STAGE[stage], phase, `compaction:${stage}`)
  }
}
