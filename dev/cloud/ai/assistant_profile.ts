import { type Json, type Routes, textField } from '../server/call.ts'
import type { Store } from '../server/store.ts'

/** What the user tells the assistant about themselves. */
export function assistantProfileRoutes(store: Store): Routes {
  const profiles = store.table<Json>('assistantProfiles')
  return {
    '/tavik-api/user/settings/saveVidiSettings': (call) => {
      profiles.set(call.userId, 'profile', { vidiSettings: JSON.parse(textField(call, 'vidiSettings')) as Json })
    },
    '/tavik-api/user/settings/getVidiSettings': (call) => profiles.get(call.userId, 'profile') ?? {},
  }
}
