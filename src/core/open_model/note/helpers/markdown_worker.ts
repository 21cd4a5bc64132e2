/** Turns the text of one new note into HTML, beside the core's own thread. */
import { parentPort, workerData } from 'node:worker_threads'
import { type NewText, toNewText } from './markdown_html.ts'

const { markdown, noteName } = workerData as NewText
parentPort?.postMessage(toNewText(markdown, noteName))
