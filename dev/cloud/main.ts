/*
 * Runs the development cloud from the command line: starts it, makes sure of the demonstration
 * account, prints how to sign in and serves until a signal closes it.
 */
import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { startCloud } from './cloud.ts'
import { ensureDemoAccount } from './demo_account.ts'

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '46080' },
    folder: { type: 'string', default: join(import.meta.dirname, '../../.run/cloud') },
  },
})

const cloud = await startCloud({ port: Number(values.port), folder: values.folder })
cloud.accounts.onSms = (mobile, code) => console.log(`[cloud] text message to ${mobile}: ${code}`)
const { mobile, password, readingPassword } = await ensureDemoAccount(cloud)
console.log(`[cloud] listening on ${cloud.url}, data in ${values.folder}`)
console.log(`[cloud] sign in with ${mobile} and ${password}; encrypted notes open with ${readingPassword}`)
// `once` leaves a second signal of the same kind to Node's default, which ends the process even if
// closing hangs.
for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => void cloud.close().then(() => process.exit(0)))
