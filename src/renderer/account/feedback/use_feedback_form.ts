import { onScopeDispose, reactive, ref } from 'vue'
import { fieldsOf } from '../../../base/is_record.ts'
import { pageStorage } from '../../../base/page_storage.ts'
import storag from '../../../base/utils/storage_utils.ts'
import { DoneMessage } from '../../shared/reset_message.ts'
import { packLogs, uploadLogs } from './log_archive.ts'

const UNKNOWN_VERSION = '5.0.0.7'
const SHORTEST_DESCRIPTION = 10
const PICTOGRAPHS: readonly (readonly [first: number, last: number])[] = [
  [0x1f600, 0x1f64f],
  [0x1f300, 0x1f5ff],
  [0x1f680, 0x1f6ff],
  [0x1f1e0, 0x1f1ff],
  [0x2600, 0x27bf],
  [0x1f900, 0x1f9ff],
  [0x1f018, 0x1f270],
  [0x238c, 0x2454],
  [0x20d0, 0x20ff],
  [0xfe00, 0xfe0f],
  [0x1f004, 0x1f004],
  [0x1f0cf, 0x1f0cf],
]
const CLEAR_MS = 1000
const CLOSE_MS = 2000

/** The state of the report form. The settings' page is empty again after a report, the window closes itself. */
export function useFeedbackForm(place: 'page' | 'window', takesLogs: () => boolean) {
  const form = reactive({ module: '', type: '', describe: '', address: '' })
  const isBusy = ref(false)
  let timer: number | undefined
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    window.clearTimeout(timer)
  })

  function endLater(): void {
    if (isGone) return
    const clear = () => void Object.assign(form, { module: '', type: '', describe: '', address: '' })
    timer = place === 'page' ? window.setTimeout(clear, CLEAR_MS) : window.setTimeout(shell.close, CLOSE_MS)
  }

  function findMistake(): string | undefined {
    if (!form.module) return '请选择功能模块'
    if (!form.type) return '请选择反馈类型'
    if (form.describe.length < SHORTEST_DESCRIPTION) return '问题描述字数限制最低10个字'
    if (!form.address) return '请输入邮箱或手机号'
    return place === 'page' && hasPictograph(form.address) ? '联系方式不能包含表情符号' : undefined
  }

  async function submit(): Promise<void> {
    if (isBusy.value) return
    const mistake = findMistake()
    if (mistake) return DoneMessage.warning(mistake)
    isBusy.value = true
    window.clearTimeout(timer)
    try {
      const objectName = takesLogs() ? await sendLogs() : ''
      if (objectName === undefined || isGone) return
      if (!(await sendReport(objectName))) return DoneMessage.warning('提交失败')
      DoneMessage.success('提交成功')
      endLater()
    } finally {
      isBusy.value = false
    }
  }

  async function sendReport(objectName: string): Promise<boolean> {
    const { ver } = fieldsOf(pageStorage.getJson('version'))
    const { module, describe, address, type } = form
    const report = {
      userId: storag.getUserId(),
      app_version: typeof ver === 'string' && ver ? ver : UNKNOWN_VERSION,
      module,
      objectName,
      describe,
      address,
      logName: objectName,
      ConfirmLoading: true,
      type,
    }
    try {
      return (await api.userFeedback(JSON.stringify(report), 'strivo_pc')).data.code === 200
    } catch (error) {
      shell.logger.warn('[feedback] the report was not delivered', error)
      return false
    }
  }

  return { form, isBusy, submit }
}

const hasPictograph = (text: string): boolean =>
  Array.from(text, (sign) => sign.codePointAt(0) ?? 0).some((code) =>
    PICTOGRAPHS.some(([first, last]) => code >= first && code <= last),
  )

/** The archive's name in the cloud; what went wrong is said here. */
async function sendLogs(): Promise<string | undefined> {
  let archive: string
  try {
    archive = await packLogs()
  } catch (error) {
    shell.logger.error('[feedback] the logs could not be packed', error)
    DoneMessage.error('问题反馈日志压缩失败')
    return undefined
  }
  try {
    const objectName = await uploadLogs(archive)
    if (objectName) return objectName
  } catch (error) {
    shell.logger.error('[feedback] the logs could not be sent', error)
  }
  DoneMessage.error('问题反馈日志上传失败')
  return undefined
}
