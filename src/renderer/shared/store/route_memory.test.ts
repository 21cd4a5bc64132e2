import { beforeEach, expect, test } from 'vitest'
import { fakeBridge } from '../testing/fake_bridge.ts'
import { initialMenu, initialScheduleMenu, resolveMainStartRoute, routeMemory } from './route_memory.ts'

beforeEach(() => fakeBridge.reset())

const setAssistant = (enabled: boolean) => fakeBridge.raise('mentra-vidi-feature-config-changed', { enabled })
const next = () => [resolveMainStartRoute(), initialMenu(), initialScheduleMenu()]

test.each([
  ['the first start', true, [], ['/layout/mentra', 'mentra', 'calendar']],
  ['the first start without the assistant', false, [], ['/layout/list', 'notes', 'calendar']],
  ['a book', true, [{ path: '/layout/book/b1', name: 'detail' }], ['/layout/book', 'book', 'calendar']],
  [
    'a day of the calendar, to which the link of an event led',
    true,
    [{ path: '/layout/schedule/calendar/2026-03-02/7?openDetail=1', name: 'calendar' }],
    ['/layout/schedule/calendar/2026-03-02/7', 'schedule', 'calendar'],
  ],
  [
    'to-dos',
    true,
    [{ path: '/layout/schedule/things', name: 'things' }],
    ['/layout/schedule/things', 'schedule', 'things'],
  ],
  [
    'a place that is not restored',
    true,
    [
      { path: '/layout/recycle', name: 'recycle' },
      { path: '/somewhere', name: 'else' },
    ],
    ['/layout/recycle', 'recycle', 'calendar'],
  ],
  [
    'the assistant, off since',
    false,
    [{ path: '/layout/mentra', name: 'mentra' }],
    ['/layout/list', 'notes', 'calendar'],
  ],
])('after %s the next start opens there', (_case, isAssistantOn, visited, expected) => {
  setAssistant(true)
  for (const route of visited) routeMemory(route)
  setAssistant(isAssistantOn)
  expect(next()).toEqual(expected)
})
