import { computed, reactive, ref } from 'vue'
import rendererConfig from '../../base/config.ts'
import { errorMessage } from '../../base/error_message.ts'
import type { ProxyInfo } from '../../base/page_records.ts'
import { pageStorage } from '../../base/page_storage.ts'
import { callHttp } from '../shared/clients/http_call.ts'
import { DoneMessage } from '../shared/reset_message.ts'

const TEST_TIMEOUT_MS = 15_000
const NO_PROXY: ProxyInfo = { type: 'none', host: '', port: '', username: '', password: '' }

export const PROXY_TYPES = [
  { value: 'none', label: '不使用代理' },
  { value: 'http', label: 'HTTP代理' },
  { value: 'socks', label: 'SOCKS代理' },
] as const

/** Before anybody has signed in no core runs, so the page itself tests a proxy. */
export const isBeforeLogin = ref(false)

/** `isValid` asks the form, which shows what is missing. */
export function useProxyForm(isValid: () => Promise<boolean>) {
  const record = reactive<ProxyInfo>({ ...NO_PROXY })
  const isDirect = computed(() => record.type === 'none')
  const busy = ref<'testing' | 'saving'>()

  /** Drops what was changed but not saved. */
  function load(): void {
    const saved = pageStorage.getJson('proxy_info') as Partial<ProxyInfo> | undefined
    if (!saved) Object.assign(record, NO_PROXY)
    else Object.assign(record, { type: saved.type ?? '', host: saved.host ?? '', port: String(saved.port ?? '') })
  }

  const save = () =>
    run('saving', async () => {
      const chosen = { ...record }
      try {
        await shell.invoke('set_proxy', chosen)
        pageStorage.setJson('proxy_info', chosen)
        DoneMessage.success('代理设置成功')
      } catch (error) {
        shell.logger.error('[proxy] not saved', error)
        DoneMessage.error('代理设置失败')
      }
    })

  const test = () =>
    run('testing', async () => (isBeforeLogin.value ? testInPage({ ...record }) : tell(await coreReachesCloud(record))))

  /** One at a time, and only with a complete form. */
  async function run(kind: 'testing' | 'saving', work: () => Promise<void>): Promise<void> {
    if (busy.value) return
    busy.value = kind
    try {
      if (await isValid()) await work()
    } finally {
      busy.value = undefined
    }
  }

  load()
  return { record, isDirect, busy, load, save, test }
}

function tell(isGood: boolean): void {
  if (isGood) DoneMessage.success('代理服务器连接正常')
  else DoneMessage.error('代理服务器连接失败')
}

async function coreReachesCloud({ type, host, port }: ProxyInfo): Promise<boolean> {
  try {
    const { code, data } = await api.testProxy(type, host, String(port))
    return code === 200 && data === true
  } catch (error) {
    shell.logger.error('[proxy] the core could not test', error)
    return false
  }
}

/** Asks the cloud for its time through this proxy; afterwards the one in force before is back. */
async function testInPage(proxy: ProxyInfo): Promise<void> {
  let testId: string | undefined
  try {
    testId = await shell.invoke('test_proxy', proxy)
    const url = rendererConfig.URL_COMMON.get_server_time
    const { data } = await callHttp<{ code?: number }>({ method: 'GET', url, headers: {}, timeoutMs: TEST_TIMEOUT_MS })
    tell(data.code === 200)
  } catch (error) {
    shell.logger.warn('[proxy] the cloud is out of reach', errorMessage(error))
    tell(false)
  } finally {
    // last, so that no other notice takes the place of its failure
    if (testId !== undefined) await restore(testId)
  }
}

async function restore(testId: string): Promise<void> {
  try {
    await shell.invoke('restore_test_proxy', testId)
  } catch (error) {
    shell.logger.error('[proxy] the earlier one is not back', error)
    DoneMessage.error('代理测试后恢复失败')
  }
}
