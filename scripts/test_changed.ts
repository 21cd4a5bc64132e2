/**
 * Runs the tests that the changes since `main` can break, uncommitted ones included: those that import a changed
 * file, and those that fork a process which runs it.
 *
 *     npm run test:changed
 *     BASE=HEAD~3 npm run test:changed
 *     npm run test:changed -- --project pure --project core      further arguments go to vitest
 */
import { execFileSync, spawnSync } from 'node:child_process'
import { relative, resolve } from 'node:path'
import { createVitest } from 'vitest/node'
import { projectsRunning, testFilesByProject } from '../dev/testing/projects.ts'

const root = resolve(import.meta.dirname, '..')
const git = (...args: string[]) =>
  execFileSync('git', args, { cwd: root, encoding: 'utf8' })
    .split(/[\0\n]/)
    .filter(Boolean)

const [base = 'HEAD'] = git('merge-base', process.env.BASE ?? 'main', 'HEAD')
const changed = [
  ...git('diff', '--name-only', '--no-renames', '-z', base),
  ...git('ls-files', '--others', '--exclude-standard', '-z'),
]
const all = testFilesByProject()
const forking = changed.flatMap(projectsRunning).flatMap((project) => all[project])
const files = [...new Set([...forking, ...(changed.length ? await testsImporting(changed) : [])])]

console.log(`[test] ${changed.length} changed files can break ${files.length} test files`)
if (!files.length) process.exit(0)
const args = [
  resolve(root, 'node_modules/vitest/vitest.mjs'),
  'run',
  ...files,
  '--passWithNoTests',
  ...process.argv.slice(2),
]
process.exit(spawnSync(process.execPath, args, { cwd: root, stdio: 'inherit' }).status ?? 1)

async function testsImporting(related: string[]): Promise<string[]> {
  const vitest = await createVitest({ root, related, watch: false })
  try {
    return (await vitest.getRelevantTestSpecifications()).map(({ moduleId }) => relative(root, moduleId))
  } finally {
    await vitest.close()
  }
}
