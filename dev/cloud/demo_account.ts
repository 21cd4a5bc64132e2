import type { RunningCloud } from './cloud.ts'
import { SAMPLE_READING_PASSWORD } from './seed/sample_account.ts'

/** The account that a developer signs in with. */
export const DEMO_ACCOUNT = {
  mobile: '13800138000',
  password: 'strivo123',
  readingPassword: SAMPLE_READING_PASSWORD,
} as const

/** Makes the demonstration account with its sample notes, unless this cloud has it from an earlier start. */
export async function ensureDemoAccount({
  accounts,
  control,
  feedback,
  updates,
}: RunningCloud): Promise<typeof DEMO_ACCOUNT> {
  if (!accounts.byMobile(DEMO_ACCOUNT.mobile)) {
    const { mobile, password } = DEMO_ACCOUNT
    const { userId } = control.createAccount({ mobile, password, userName: '南枝' })
    accounts.change(userId, { unionid: 'demo' }) // the WeChat identity that the widget's first button stands for
    await control.seedSample({ userId })
    feedback.addSamples(userId)
  }
  await updates.publishHistory()
  return DEMO_ACCOUNT
}
