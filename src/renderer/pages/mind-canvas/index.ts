/** Draws one mind map for the core, which writes the answer into the file that the job names. */
import { fieldsOf } from '../../../base/is_record.ts'
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { CanvasJob } from '../../../base/note_export/print_jobs.ts'
import { createEngine } from '../../mind/create_engine.ts'
import type { MindMapNode } from '../../mind/data/mind_map_node.ts'
import '../../shared/theme/tokens.css'

shell.on('get_data', (_record, job) => void answer(job as CanvasJob))

async function answer({ eventId, what, data: { data: tree, outImage } }: CanvasJob) {
  // Sent back unchanged with a success, beside the `eventId`; an `outImage` that is not text is
  // replaced first.
  const target = { eventId, outImage: typeof outImage === 'string' ? outImage : '' }
  try {
    const el = document.getElementById('mind_container')
    // Thrown inside the try, so a page without the container or an unknown `what` is logged and
    // answered like a failed drawing, and the window still closes.
    if (!el || (what !== 'png' && what !== 'md')) throw new Error(`no such job: ${what}`)
    const { mindMap, operations } = createEngine({ el, data: [], deviceType: 'electron' })
    await mindMap.loadFonts()
    // Comes after the fonts have loaded and before either export, since both take their result
    // from the map set here.
    operations.setData(fieldsOf(tree) as unknown as MindMapNode)
    if (what === 'md') ipcClient.send('mind2md', { event: 'success', data: operations.getMarkDownSync(), ...target })
    else ipcClient.send('canvas2image', { event: 'success', data: await operations.getImgSync(), ...target })
  } catch (error) {
    shell.logger.error('[mind_canvas] the map was not drawn', error)
    ipcClient.send('canvas2image', { event: 'error', eventId })
  }
  // Stands after the try, so it runs after a success as well as after a caught failure.
  shell.close()
}
