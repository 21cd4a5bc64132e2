import { resolve } from 'node:path'
import { expect, test } from 'vitest'
import { fieldsOf } from '../../../../base/is_record.ts'
import { UserContext } from '../../../platform/runtime/user_context.ts'
import { applyProtectedPermissionDefaults } from './opencode_protected_permission_config.ts'

const DATA = resolve('/cache/strivo/data')
UserContext.getInstance().cachePath = resolve(DATA, 'u1')

const rulesOf = (permission: object, category: string) =>
  fieldsOf(applyProtectedPermissionDefaults({ permission }).permission)[category]

test("the user's rules stay, except those that would open what is protected", () => {
  expect(rulesOf({ read: 'deny' }, 'read')).toBe('deny')
  expect(rulesOf({ read: { src: 'allow', 'docs/**': 'ask' } }, 'read')).toMatchObject({
    '*': 'allow',
    src: 'deny',
    'docs/**': 'ask',
  })
  const stored = { [`${DATA}/u1/**`]: 'allow', [`${DATA}-old/**`]: 'allow' }
  const external = rulesOf({ external_directory: stored }, 'external_directory')
  expect(external).toMatchObject({ '*': 'ask', [`${DATA}-old/**`]: 'allow', [`${DATA}/**`]: 'deny' })
  expect(Object.keys(fieldsOf(external))).not.toContain(`${DATA}/u1/**`)
})
