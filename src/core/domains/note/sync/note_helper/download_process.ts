/** Downloads one file, "--config ADDRESS PATH", and ends with 0 only when it is complete. */
import { downloadFile } from '../../../../platform/http/file_transfer.ts'
import { type ProxySetting, initProxyInfo } from '../../../../platform/runtime/proxy_context.ts'
import { DOWNLOAD_PROXY } from './download_proxy.ts'

const [url = '', path = ''] = process.argv.slice(process.argv.indexOf('--config') + 1)
initProxyInfo(JSON.parse(process.env[DOWNLOAD_PROXY] ?? '{}') as ProxySetting)
try {
  await downloadFile(url, path)
  process.exit(0)
} catch (error) {
  console.error(error)
  process.exit(1)
}
