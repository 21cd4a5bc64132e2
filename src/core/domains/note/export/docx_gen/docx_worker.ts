/**
 * The thread that makes one Word document. Laying out a long transcript and packing a hundred photos each take longer
 * than the core's own thread may be held.
 */
import { parentPort, workerData } from 'node:worker_threads'
import type { MissingParts } from '../../../../../base/note_export/export_messages.ts'
import { wordDocument, type WordJob } from './word_document.ts'
import { WordJsonDocx } from './word_json_docx.ts'

if (parentPort) {
  const job = workerData as WordJob
  const { nodes, options, missingPictures, missingTexts } = await wordDocument(job)
  // all files are read
  parentPort.postMessage({ missingPictures, missingTexts } satisfies MissingParts)
  const writer = new WordJsonDocx()
  await writer.wirte(job.filepath, writer.converWordJson2Document(nodes, job.prop.noteName ?? '', options))
}
