import { expect, test } from 'vitest'
import { shareContentOptions, shareOptionsOf } from './record_share.ts'

const PAGES = { record: { pageList: [{}, {}, {}] } }
const SOUND = { audio: { audioPath: 'a.opus' } }
const WORDS = { text: { onlineTransferTextPath: 't.txt' } }
const MINUTES = [{ key: 'ai_tab_3', label: '纪要', tabId: '3' }]

test.each([
  [
    { ...PAGES, ...SOUND, ...WORDS },
    '123456',
    { needCode: '1', modules: '["handwrite","trans","audio","3"]', pages: '0,2', code: '123456' },
  ],
  [SOUND, '', { needCode: '0', modules: '["audio","3"]' }],
])('shares what the recording has: %j', (content, code, sent) => {
  const options = shareOptionsOf({ content: shareContentOptions(content, MINUTES), pages: [2, 0], days: 7, code })
  expect(options).toEqual({ days: 7, ...sent, ...(code && { password: code, accessCode: code }) })
})
