import { join } from 'node:path'
import { parseArgs } from 'node:util'
import { startCloud } from './cloud.ts'

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '46080' },
    folder: { type: 'string', default: join(import.meta.dirname, '../../.run/cloud') },
  },
})

const cloud = await startCloud({ port: Number(values.port), folder: values.folder })
cloud.accounts.onSms = (mobile, code) => console.log(`[cloud] text message to ${mobile}: ${code}`)
console.log(`[cloud] listening on ${cloud.url}, data in ${values.folder}`)
for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => void cloud.close().then(() => process.exit(0)))
