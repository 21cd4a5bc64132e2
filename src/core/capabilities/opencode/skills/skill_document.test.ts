import { expect, test } from 'vitest'
import { parseSkillDocument } from './skill_document.ts'

test.each([
  ["\uFEFF---\r\nName: 'Report'\r\ndescription:\r\n  写周报\r\n---\r\n# 别名", 'Report', '写周报'],
  ['# Skill: **pdf_tools** #\n```\ncode\n```\n- item\n第一行\n第二行\n\n后文', 'pdftools', '第一行 第二行'],
  ['', 'folder', ''],
])('%j is the skill %s', (document, name, description) => {
  expect(parseSkillDocument(document, 'folder')).toMatchObject({ name, description })
})
