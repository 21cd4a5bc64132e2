import { readFile, writeFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import { enterAssistantHome } from '../../../testing/enter_assistant_home.ts'
import {
  buildWechatRemotePromptTextAfterImageStaging,
  parseWechatRemotePromptParts,
  stageWechatRemoteImageCandidatesToAttachments,
} from './wechat_remote_image_attachment.ts'

const PNG = Buffer.from(`89504e470d0a1a0a${'00'.repeat(40)}`, 'hex')

test('only pictures of the message reach the model, and the text says how many did not', async () => {
  const home = await enterAssistantHome()
  const [photo, drawing, secret, inside] = ['照片 1.png', '图.svg', '密码.png', 'workspace/已在.png'].map((name) =>
    join(home.home, name),
  ) as [string, string, string, string]
  await writeFile(photo, PNG)
  await home.writeFile(drawing, '<?xml version="1.0"?>\n<!-- 图 -->\n<svg width="1"/>')
  await home.writeFile(secret, '<html><svg/></html> password=1')
  await home.writeFile(inside, '<svg/>')
  const image = (fields: object) => ({ type: 'image', ...fields })
  const body = {
    text: '看看',
    prompt: [
      image({ path: photo }),
      image({ url: pathToFileURL(drawing).href }),
      image({ path: secret }),
      image({ path: inside }),
      image({ data: PNG.toString('base64'), name: 'b', mimeType: 'image/png' }),
      image({ data: Buffer.from('password=1 password=2').toString('base64') }),
      image({ path: join(home.home, 'gone.png') }),
      image({ data: PNG.toString('base64').padEnd(13_000_000, 'A') }),
    ],
  }
  const { promptText, imageCandidates, unsupportedImageCount } = parseWechatRemotePromptParts(body)
  const options = { outputDir: join(home.home, 'workspace'), timestamp: () => '10-15-30' }
  const staged = await stageWechatRemoteImageCandidatesToAttachments(imageCandidates, options)
  expect(staged.attachments.map(({ path }) => basename(path))).toEqual([
    '照片-1-10-15-30-1.png',
    '图-10-15-30-2.svg',
    '已在.png',
    'b-10-15-30-5.png',
  ])
  expect(await readFile(staged.attachments[3]?.path ?? '')).toEqual(PNG)
  expect(staged.failures.map(({ index, reason }) => index + reason)).toEqual([
    '2unsupported-source',
    '5unsupported-source',
    '6source-missing',
  ])
  expect(unsupportedImageCount).toBe(1)
  expect(buildWechatRemotePromptTextAfterImageStaging(promptText, imageCandidates, staged)).toBe(
    '看看\n[收到图片：4 张已作为附件传递，3 张未能保存]\n[收到一张图片，当前微信远控暂未传递图片二进制]',
  )
})
