import { existsSync, globSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { delimiter, join } from 'node:path'
import vue from '@vitejs/plugin-vue'
import { playwright } from '@vitest/browser-playwright'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { type Project, PROJECTS, testFilesByProject } from './dev/testing/projects.ts'
import { PATIENCE, START_MS, TEST_MS, WAIT_MS } from './dev/time_limits.ts'
import { darkEngine } from './scripts/dark_engine.ts'
import { editorCore } from './scripts/editor_core.ts'
import { notices } from './scripts/notices.ts'
import { pdfFiles } from './scripts/pdf_files.ts'
import { siblingRules } from './scripts/sibling_rules.ts'

const pages = globSync('src/renderer/pages/*/index.html')
/** For the pages that the core writes to be printed; they name it, so its name stays. */
const PRINTED_NOTE = 'src/renderer/editor/frame/printed_note.css'

/** Pages lie flat in dist/renderer, each named after its folder. */
const flatPages: Plugin = {
  name: 'flat-pages',
  enforce: 'post',
  generateBundle(_options, bundle) {
    for (const file of Object.values(bundle)) {
      const name = /^src\/renderer\/pages\/([^/]+)\/index\.html$/.exec(file.fileName)?.[1]
      if (!name || file.type !== 'asset') continue
      file.fileName = `${name}.html`
      file.source = String(file.source).replaceAll('../../../../', './')
    }
  },
}

const chromium =
  process.env.CHROMIUM ??
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, 'chromium'))
    .find((file) => existsSync(file))

// Random tests print their seed. In CI it stays the same, so that a change is judged by what it changes.
process.env['VITE_FRESH_SEED'] ??= process.env['SEED'] ?? (process.env['CI'] ? '1' : String(Date.now() % 100_000))

process.env['VITE_PATIENCE'] = String(PATIENCE)

const testFiles = testFilesByProject()

/** One project after the other, each with as many workers as leave its tests `cores` processors each. */
const project = (name: Project, cores: number) => ({
  name,
  include: testFiles[name],
  maxWorkers: Math.max(1, Math.round(availableParallelism() / cores)),
  sequence: { groupOrder: PROJECTS.indexOf(name) + 1 },
})

// a forked worker's message pipe would pass for the core's
const inNode = { environment: 'node', pool: 'threads', globalSetup: ['dev/cloud/seed/before_tests.ts'] }
// only a process of its own can move to another time zone
const inZones = { ...inNode, pool: 'forks' }
const withProgram = { ...inNode, globalSetup: [...inNode.globalSetup, 'dev/testing/build_program.ts'] }

const inBrowser = (name: Project, cores: number) => ({
  extends: true as const,
  // The cache does not notice a package that a page has newly imported. Found only when a lazy view loads, it has
  // all packages bundled anew, and that view then runs on a second Vue.
  optimizeDeps: { include: ['vue', 'element-plus'], force: true },
  test: {
    ...project(name, cores),
    // pages find `shell` and the other bridge objects before their first script runs
    setupFiles: ['src/renderer/shared/testing/fake_bridge.ts'],
    browser: {
      enabled: true,
      headless: true,
      provider: playwright({
        launchOptions: { executablePath: chromium, timeout: START_MS },
        actionTimeout: WAIT_MS,
      }),
      connectTimeout: START_MS,
      instances: [{ browser: 'chromium' as const }],
    },
  },
})

export default defineConfig({
  base: './',
  plugins: [vue(), siblingRules, editorCore(), pdfFiles, darkEngine, flatPages, notices],
  build: {
    target: 'chrome148',
    outDir: 'dist/renderer',
    emptyOutDir: true,
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      input: [...pages, PRINTED_NOTE],
      output: {
        charset: 'ascii', // one Chinese character, and the engine keeps the whole script in two bytes each
        codeSplitting: {
          groups: [
            // shared/theme/night_engine.ts knows the kit's style sheet by this name.
            { name: 'kit', test: /element-plus.*\.css$/ },
            // By night the theme engine's colours come behind each sheet. What stands in one sheet with the skin of the
            // editor's core loses to them.
            { name: 'editor_menus', test: /editor\/frame\/(frame|menus)\.css$/ },
          ],
        },
        assetFileNames: ({ names }) =>
          `assets/${names.includes('printed_note.css') ? '[name]' : '[name]-[hash]'}[extname]`,
      },
    },
  },
  test: {
    silent: 'passed-only',
    testTimeout: TEST_MS,
    hookTimeout: TEST_MS,
    teardownTimeout: WAIT_MS,
    expect: { poll: { timeout: WAIT_MS } },
    setupFiles: ['dev/testing/patient_waits.ts'],
    // The report names a test that passed only at its second try; that is a fault to look for, often one of the program.
    retry: process.env['CI'] ? 1 : 0,
    projects: [
      { extends: true, test: { ...project('pure', 1), ...inNode } },
      { extends: true, test: { ...project('zones', 1), ...inZones } },
      { extends: true, test: { ...project('core', 2), ...inNode } },
      { extends: true, test: { ...project('program', 3), ...withProgram } },
      // alone: a window manager that gets no time of its own hands the focus about
      { extends: true, test: { ...project('desktop', Infinity), ...withProgram } },
      inBrowser('pages', 2),
      // one file at a time: the pages of a browser share its clipboard
      inBrowser('clipboard', Infinity),
    ],
  },
})
