import { existsSync } from 'node:fs'
import { readFile, writeFile } from 'node:fs/promises'
import { basename, join, resolve } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { windowsLacks } from '../../../../../../dev/testing/windows_lacks.ts'
import type { AssistantHome } from '../../../../testing/assistant_home.ts'
import { enterAssistantHome } from '../../../../testing/enter_assistant_home.ts'
import { runPythonScript } from '../../python/python_runtime_runner.ts'
import { formatPromptAttachmentLine } from './attachment_skill_parser.ts'
import { cleanupStagedPromptAttachments, stagePromptAttachments } from './attachment_stage.ts'
import { runDocumentAttachmentSkillExtraction } from './document_attachment_parse.ts'
import { collectFolderReferences, collectNoteReferences } from './note_attachment_stage.ts'
import {
  collectNoteItemsInFolderFromLists,
  stageFolderReferenceTxtAttachmentsWithResolver,
} from './note_text_attachments.ts'

let home: AssistantHome
beforeEach(async () => {
  home = await enterAssistantHome()
})

test('copies get safe names of their own and replace nothing; a file in the folder is used in place', async () => {
  const [source, inside] = [join(home.home, 'a.txt'), join(home.cwd, 'inside.txt')]
  await Promise.all([home.writeFile(source, '原文'), home.writeFile(inside, '已在')])
  const stage = async (...attachments: object[]) => {
    const options = { targetDir: home.cwd, fileTimestamp: () => '10-15-30' }
    const records = await stagePromptAttachments('s', attachments, '', options)
    await cleanupStagedPromptAttachments(records)
    expect(records.every(({ localPathOnly }) => localPathOnly)).toBe(true)
    return records.map(({ path = '' }) => basename(path))
  }
  expect(await stage({ path: source, content: ' ' }, { path: home.home }, { path: inside })).toEqual([
    'a-10-15-30-1.txt',
    'inside.txt',
  ])
  expect(
    await stage(
      { name: 'a.md', content: '粘贴' },
      { path: source, name: '../Q3 报告.txt' },
      { path: source, name: `${'长'.repeat(99)}.txt` },
    ),
  ).toEqual(['a-10-15-30-1-2.txt', '.._Q3-报告-10-15-30-2.txt', `${'长'.repeat(66)}-10-15-30-3.txt`])
  for (const path of [source, join(home.cwd, 'a-10-15-30-1.txt')]) expect(await readFile(path, 'utf8')).toBe('原文')
})

test('a text in GBK is copied for the agent as UTF-8, also from its own folder, and stays as it is', async () => {
  const [sources, gbk] = [[home.home, home.cwd].map((folder) => join(folder, '账.csv')), Buffer.from('c0c8c7c5', 'hex')]
  for (const path of sources) await writeFile(path, gbk)
  const attachments = sources.map((path) => ({ path }))
  const records = await stagePromptAttachments('s', attachments, '', { targetDir: home.cwd })
  expect(await Promise.all(records.map(({ path = '' }) => readFile(path, 'utf8')))).toEqual(['廊桥', '廊桥'])
  for (const path of sources) expect(await readFile(path)).toEqual(gbk)
})

test.skipIf(windowsLacks('python3'))(
  'with parsing on, documents become texts within the budget, and their copies end with the turn',
  async () => {
    const broken = join(home.home, '"坏\'.doc')
    await home.writeFile(broken, '不是文档')
    const sources = [
      broken,
      ...['pdf', 'xlsx'].map((format) => resolve(`src/core/testing/documents/bridges.${format}`)),
    ]
    const runScript = (code: string) => runPythonScript(code, { allowInstall: false })
    const runCommand = async () => ({ ok: false, stdout: '', stderr: 'no installing in tests' })
    const options = { perAttachmentCharLimit: 2800, timeoutMs: 60_000, runScript, runCommand }
    const records = await stagePromptAttachments(
      '..',
      sources.map((path) => ({ path })),
      '',
      {
        totalTextLimit: 200,
        extractDocumentAttachment: (record) => runDocumentAttachmentSkillExtraction(record, options),
      },
    )
    expect(records.map(formatPromptAttachmentLine).map((line) => line.replace(/^[^]*?parsed=/, ''))).toEqual([
      expect.stringMatching(/^failed, source=skill:docx, error=\w+/),
      'success, source=skill:pdf',
      'partial, source=skill:xlsx, truncated, error=attachment text budget exceeded',
    ])
    expect(await readFile(records[1]?.path ?? '', 'utf8')).toMatch(/^Page 1\n廊桥调查/)
    await cleanupStagedPromptAttachments(records)
    expect([...records.map(({ path = '' }) => path), ...sources].filter((path) => existsSync(path))).toEqual(sources)
  },
)

test('references are collected once each, however they were sent', () => {
  const payload = {
    noteReferences: [{ noteId: 'a', noteName: '先', noteType: 10 }, {}, null],
    attachments: [
      { path: 'note://a', name: '后' },
      { type: 'image', sourceType: 'NOTE', noteId: 7, name: '标题：周报' },
      { path: 'folder://12' },
      { type: 'folder', dirId: '12' },
      { type: 'folder' },
    ],
  }
  expect(collectNoteReferences(payload)).toMatchObject([
    { noteId: 'a', noteName: '先', sourceType: '10' },
    { noteId: '7', noteName: '周报' },
  ])
  expect(collectFolderReferences(payload)).toEqual([{ folderId: '12', folderName: '' }])
})

test("a folder's text holds the readable notes below it, newest first", async () => {
  const folders = [
    { dirId: 'top', tempId: 'local1', pid: '0' },
    { dirId: 'sub', pid: 'local1' },
  ]
  const notes = [
    { noteId: 'old', dir: 'top', updateTime: 1 },
    { noteId: 'new', dir: 'sub', updateTime: 2 },
    { noteId: 'locked', dir: 'top', isEncrypt: 1 },
    { noteId: 'loose', dir: '' },
  ]
  const references = ['top', 'sub', ''].map((folderId) => ({ folderId, folderName: '' }))
  const records = await stageFolderReferenceTxtAttachmentsWithResolver('s', references, {
    getFolderNotes: (id) => collectNoteItemsInFolderFromLists(id, folders, notes),
    resolver: async (noteId) => ({ ok: noteId !== 'old', noteId, noteName: noteId, noteType: '', contentText: '文' }),
  })
  expect(await Promise.all(records.map(({ path = '' }) => readFile(path, 'utf8')))).toEqual([
    '文件夹：文件夹-top\n\n## new\n\n文\n\n## old\n正文状态：未提取到可读正文（未提取到可读正文）',
    '文件夹：默认\n\n## loose\n\n文',
  ])
})
