import { expect } from 'vitest'
import type { Control } from '../../../dev/cloud/control.ts'
import type { Fault } from '../../../dev/cloud/server/faults.ts'

/** The cloud works on the next requests for `path` only when told to `answer`; `asked` waits until they are there. */
export function holdAnswers(control: Control, path: string, fault: Pick<Fault, 'count' | 'cut'> = {}) {
  const gate = Promise.withResolvers<void>()
  control.clearRequests()
  control.fault({ path, ...fault, until: gate.promise })
  const asked = () => expect.poll(() => control.requests({ path })).toHaveLength(fault.count ?? 1)
  return { asked, answer: gate.resolve }
}
