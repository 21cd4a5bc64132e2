import 'element-plus/dist/index.css'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createApp, h } from 'vue'
import type { ListedFolder } from '../../../base/model/folder_model.ts'
import { svgIconPlugin } from '../../icons/ai_svg.ts'
import { noteFolders } from '../note_folders.ts'
import { fakeBridge } from '../testing/fake_bridge.ts'
import MovePop from './move_pop.vue'

afterEach(() => document.body.replaceChildren())

test('a folder can be made in one that was made a moment ago', async () => {
  noteFolders.folderList = ['默认', '会议'].map((dirName, id) => ({
    dirId: `${id}`,
    dirName,
    pid: '0',
  })) as ListedFolder[]
  fakeBridge.onCore('/dir/create', ({ dirName, pid }) => ({ dirId: `new ${dirName}`, dirName, pid }) as never)
  createApp({ render: () => h(MovePop, { visible: true, itemData: { noteId: 'n1', dir: '0' } }) })
    .use(svgIconPlugin)
    .mount(document.body.appendChild(document.createElement('div')))
  await page.getByTitle('会议').click()
  for (const name of ['2026', '一月', '周三']) {
    await page.getByRole('button', { name: '新建文件夹' }).click()
    await expect.element(page.getByRole('textbox')).toHaveFocus()
    await userEvent.keyboard(`${name}{Enter}`)
    await page.getByTitle(name).click()
  }
  expect(fakeBridge.coreCalls.map(({ params }) => params)).toEqual([
    { dirName: '2026', pid: '1' },
    { dirName: '一月', pid: 'new 2026' },
    { dirName: '周三', pid: 'new 一月' },
  ])
})
