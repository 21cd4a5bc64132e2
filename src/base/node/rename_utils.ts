import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { isMac } from '../env.ts'
import { getCachePath } from './cache_path.ts'
import { writeWholeFile } from './whole_file.ts'

const [FORMER_NAME, NAME] = ['墨笺客', '墨笺笔记']
const [FORMER_BUNDLE, BUNDLE] = [`/Applications/${FORMER_NAME}.app`, `/Applications/${NAME}.app`]
const QUESTION = `检测到应用程序名称在桌面和软件内不一致，点击确定，系统将把桌面应用程序名称 "${FORMER_NAME}" 修改为 "${NAME}"，修改后，下次启动应用生效。`
const RENAME_SCRIPT = `
set answer to display dialog ${quoted(QUESTION)} buttons {"取消", "确定"} default button "确定" with icon note
if button returned of answer is "确定" then
  do shell script "mv ${FORMER_BUNDLE} ${BUNDLE}" with administrator privileges
  display dialog ${quoted(`应用程序已成功重命名为 "${NAME}"`)} buttons {"确定"} default button "确定"
end if`

/** A macOS bundle keeps the name that it was installed under. Offers once to change an old one. */
export const RenameUtils = {
  renameAppNameFileName: 'rename_app',

  async rename(onRenamed: () => void): Promise<void> {
    if (!isMac) return
    const marker = join(getCachePath(), RenameUtils.renameAppNameFileName)
    if (existsSync(marker)) return
    if (existsSync(FORMER_BUNDLE))
      execFile('osascript', ['-e', RENAME_SCRIPT], (error) => {
        console.log('失败', error ?? '')
        if (!error && existsSync(BUNDLE)) onRenamed()
      })
    await writeWholeFile(marker, NAME)
  },
}

function quoted(text: string): string {
  return `"${text.replaceAll('"', String.raw`\"`)}"`
}
