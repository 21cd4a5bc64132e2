import type { Store } from '../server/store.ts'
import { type Call, numberField, type Routes, textField } from '../server/call.ts'

/** What users think of generated texts, by the run that wrote each. */
export function ratingRoutes(store: Store): Routes {
  const ratings = store.table<{ score: number }>('ratings')
  return {
    '/tavik-api/note/ai/getFeedback': (call: Call) => ratings.get(call.userId, textField(call, 'sid')) ?? {},
    '/tavik-api/note/ai/feedback': (call: Call) =>
      ratings.set(call.userId, textField(call, 'sid'), { score: numberField(call, 'score') }),
  }
}
