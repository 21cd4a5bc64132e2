import { createBuiltinRuntimeProxyResolver } from '../capabilities/opencode/chat/builtin/builtin_runtime_proxy.ts'
import { BUILTIN_RUNTIME_PROXY_SECRET } from '../capabilities/opencode/common/builtin_provider.ts'
import { buildSignedFormBody } from '../capabilities/opencode/common/opencode_signing.ts'

/** The built-in models' proxy before any cloud, with one running turn, and the headers of that turn's calls. */
export async function openBuiltinProxy(cloudUrl: string) {
  const stop = new AbortController()
  const lines: string[] = []
  const failures: string[] = []
  const refusals: string[] = []
  const pieces: string[] = []
  const turn = {
    ids: { chatId: 'c1' },
    context: { uid: 'm1' },
    signal: stop.signal,
    stream: { emitToolActivity: (line: string) => void lines.push(line) },
    fail: (message: string) => void failures.push(message),
    onRefusal: (reason: string) => void refusals.push(reason),
    onText: (piece: string) => void pieces.push(piece),
  }
  const base = await createBuiltinRuntimeProxyResolver({
    findTurn: (sessionId) => (sessionId === 'ses1' ? turn : undefined),
    buildSignedUrl: async ({ chatId = '', uid = '' }) =>
      `${cloudUrl}/?${buildSignedFormBody({ chatId, uid }).toString()}`,
    retryDelayMs: 1,
  }).resolveBuiltinRuntimeBaseURL()
  const headers = { authorization: `Bearer ${BUILTIN_RUNTIME_PROXY_SECRET}`, 'x-session-affinity': 'ses1' }
  return { url: `${base}/chat/completions`, headers, turn, stop, lines, failures, refusals, pieces }
}
