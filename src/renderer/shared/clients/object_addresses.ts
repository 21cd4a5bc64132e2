import { isCloudSuccess } from './cloud_http_client.ts'
import { webapi } from './web_api.ts'

/** Trying again is of no use before the user has done something; the message tells him what. */
export class TransferRefusal extends Error {}

/** Where an object goes. Fails with the cloud's reason. */
export async function uploadAddress(...call: Parameters<typeof webapi.getUploadUrl>): Promise<string> {
  const reply = await webapi.getUploadUrl(...call)
  if (!isCloudSuccess(reply) || !reply.data.data?.url) throw new TransferRefusal(reply.data.message || '上传失败')
  return reply.data.data.url
}

/** Fails with the cloud's reason, also when it does not have the object. */
export async function downloadAddress(userId: string, dir: string, objectName: string): Promise<string> {
  const reply = await webapi.getDowloadUrl(userId, dir, objectName)
  if (!isCloudSuccess(reply)) throw new Error(reply.data.message || '预下载链接错误')
  const address = reply.data.data?.code && reply.data.data.url?.[0]
  if (!address) throw new Error('预下载链接为空')
  return address
}
