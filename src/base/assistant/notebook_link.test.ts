import { expect, test } from 'vitest'
import { readWsMessage } from './notebook_link.ts'

test.each([
  [
    { code: '0', type: '1', data: { chatId: 'c' }, status: '2' },
    { type: '1', chatId: 'c', code: 0 },
  ],
  [
    { messageType: 7, data: '{"chat_id": "c"}' },
    { type: '7', chatId: 'c', code: NaN },
  ],
  [{ data: { id: 'outer', data: '{"msgType": "1", "conversationId": " c "}' } }, { type: '1', chatId: 'c', code: NaN }],
  [
    { type: '1', data: 'no JSON', chatId: 'c', code: '' },
    { type: '1', chatId: 'c', code: NaN },
  ],
  [' c ', { type: '1', chatId: 'c', code: NaN }],
  [null, { type: '', chatId: '', code: NaN }],
])('reads %j', (message, read) => expect(readWsMessage(message)).toEqual(read))
