import { expect, test } from 'vitest'
import { detectToolsFromMessages } from './tool_detection.ts'

test('finds what messages have used, each name once', () => {
  const skill = { tool: 'skill', state: { output: '<skill_content type="a" name="pdf">' } }
  const messages = [
    {
      tools: ['read', ' '],
      tool_calls: ['read'],
      info: { agent: 'build' },
      parts: [skill, skill, { text: 'Skill: docx' }],
    },
    { agent: 'build', parts: [{ name: 'task', input: { agent: 'general' } }] },
    7,
  ]
  expect(detectToolsFromMessages(messages)).toEqual({
    tools: ['read', 'skill', 'task'],
    tool_calls: ['read', 'skill', 'task'],
    skillsUsed: ['pdf', 'docx'],
    agentsUsed: ['build', 'general'],
  })
  expect(detectToolsFromMessages('none').tools).toEqual([])
})
