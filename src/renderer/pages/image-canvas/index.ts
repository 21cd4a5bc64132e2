/** Works on one picture, or joins several, for the core, which writes the answer into the file that the job names. */
import { ipcClient } from '../../../base/ipc/ipc_client.ts'
import type { CanvasJob } from '../../../base/note_export/print_jobs.ts'
import { drawImageJob } from './draw_image_job.ts'

shell.on('get_data', (_record, job) => void answer(job as CanvasJob))

async function answer(job: CanvasJob) {
  const { eventId, data } = job
  const outImage = typeof data?.['outImage'] === 'string' ? data['outImage'] : ''
  try {
    ipcClient.send('canvas2image', { event: 'success', data: await drawImageJob(job), eventId, outImage })
  } catch (error) {
    shell.logger.error('[image_canvas] the picture was not drawn', job.what, error)
    ipcClient.send('canvas2image', { event: 'error', eventId })
  }
  shell.close()
}
