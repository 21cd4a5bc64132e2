/** Guards the direction of imports (import_rules.ts), and names each offending import. */
import { globSync, readFileSync } from 'node:fs'
import { posix, resolve, sep } from 'node:path'
import { importOffence, placeOffence } from './import_rules.ts'

const IMPORT = /(?:^|[\s;])(?:import|export)\s(?:[^'"`;]*?\sfrom\s*)?['"]([^'"]+)['"]|\bimport\(\s*['"]([^'"]+)['"]/g

const root = resolve(import.meta.dirname, '..')
const files = globSync('{src,dev}/**/*.{ts,vue,mts}', { cwd: root }).map((file) => file.split(sep).join('/'))
const offences = files.flatMap((file) => {
  const misplaced = placeOffence(file)
  if (misplaced) return [`${file}: ${misplaced}`]
  return [...readFileSync(resolve(root, file), 'utf8').matchAll(IMPORT)].flatMap(([, eager, lazy]) => {
    const name = eager ?? lazy ?? ''
    if (!name.startsWith('.') && !name.startsWith('node:')) return []
    const target = name.startsWith('.') ? posix.join(posix.dirname(file), name) : name
    const why = importOffence(file, target, lazy !== undefined)
    return why ? [`${file}: imports ${target}: ${why}`] : []
  })
})

for (const line of offences) console.error(line)
if (offences.length) {
  console.error(`${offences.length} offences against the import rules`)
  process.exit(1)
}
