import storag from '../../../base/utils/storage_utils.ts'
import { isCloudSuccess } from '../../shared/clients/cloud_http_client.ts'
import { setting } from '../../shared/clients/settings_api.ts'
import { noteListState } from './list_values.ts'

/** Finds out whether a device of the user knows mixture notes; without an answer it stays as it was. */
export async function getFrequentDevice(): Promise<void> {
  try {
    const reply = await setting.getLoginHistory(storag.getUserId())
    if (isCloudSuccess(reply)) noteListState.supportMixNote = reply.data.data.some((device) => device.supportMixNote)
  } catch (error) {
    console.error('[note_list] the devices are not known', error)
  }
}
