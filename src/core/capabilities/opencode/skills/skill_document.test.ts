import { expect, test } from 'vitest'
import { parseSkillDocument, withCompleteFrontmatter } from './skill_document.ts'

test.each([
  ["\uFEFF---\r\nName: 'Report'\r\ndescription:\r\n  写周报\r\n---\r\n# 别名", 'Report', '写周报'],
  ['# Skill: **pdf_tools** #\n```\ncode\n```\n- item\n第一行\n第二行\n\n后文', 'pdftools', '第一行 第二行'],
  ['---\r\ndescription: >-\r\n  Fill in\r\n\r\n  forms\r\nname: pdf\r\n---\r\n', 'pdf', 'Fill in forms'],
  ['', 'folder', ''],
])('%j is the skill %s', (document, name, description) => {
  expect(parseSkillDocument(document, 'folder')).toMatchObject({ name, description })
})

test.each([
  ['# 周报\n\n先列 "提纲"', '---\nname: "周报"\ndescription: "先列 \'提纲\'"\n---\n# 周报\n\n先列 "提纲"'],
  ['---\ndescription: 写\n---\n步骤', '---\nname: "folder"\ndescription: 写\n---\n步骤'],
  ['---\nname: a\ndescription: 写\n---\n步骤', '---\nname: a\ndescription: 写\n---\n步骤'],
])('%j is installed as %j', (document, complete) => {
  expect(withCompleteFrontmatter(document, 'folder')).toBe(complete)
})
