import type { QueryFields } from '../../../base/utils/query_text.ts'
import { packFields } from './pack_fields.ts'

/** Runs as a worker: packs fields and answers through the port that came with them. */
addEventListener('message', ({ data, ports: [port] }: MessageEvent<QueryFields>) => {
  void packFields(data).then((packed) => port?.postMessage(packed))
})
