import { existsSync, globSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import vue from '@vitejs/plugin-vue'
import { playwright } from '@vitest/browser-playwright'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { editorCore } from './scripts/editor_core.ts'

const pages = globSync('src/renderer/pages/*/index.html')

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

/** What is shipped with the icons carries their licence. */
const iconLicence: Plugin = {
  name: 'icon-licence',
  generateBundle() {
    const fileName = 'LICENSE-tabler-icons'
    this.emitFile({ type: 'asset', fileName, source: readFileSync(`src/renderer/icons/${fileName}`) })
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

/** Nobody waits in front of CI, and its machine may be a slow one. */
const PATIENCE = process.env['CI'] ? 3 : 1

/** They use the whole program as a person does, or a real window manager and the keyboard. */
const ALONE = ['src/main/shell/x11_desktop.test.ts', 'dev/road/road.test.ts']

export default defineConfig({
  base: './',
  plugins: [vue(), editorCore(), flatPages, iconLicence],
  build: {
    target: 'chrome148',
    outDir: 'dist/renderer',
    emptyOutDir: true,
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      input: pages,
      // shared/theme/theme.ts knows the kit's style sheet by this name.
      output: { codeSplitting: { groups: [{ name: 'kit', test: /element-plus.*\.css$/ }] } },
    },
  },
  test: {
    silent: 'passed-only',
    // Generous, since a busy machine is no fault of the program; speed is measured by the benchmark.
    testTimeout: 60_000 * PATIENCE,
    hookTimeout: 60_000 * PATIENCE,
    expect: { poll: { timeout: 20_000 * PATIENCE } },
    setupFiles: ['dev/patient_waits.ts'],
    // The report names a test that passed only at its second try; that is a fault to look for, often one of the program.
    retry: process.env['CI'] ? 1 : 0,
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          environment: 'node',
          // a forked worker's message pipe would pass for the core's
          pool: 'threads',
          include: ['src/**/*.test.ts', 'dev/**/*.test.ts'],
          globalSetup: ['dev/cloud/seed/before_tests.ts'],
          exclude: ['src/renderer/**', 'src/**/*.dom.test.ts', ...ALONE],
        },
      },
      {
        extends: true,
        test: {
          name: 'desktop',
          environment: 'node',
          pool: 'threads',
          include: ALONE,
          globalSetup: ['dev/cloud/seed/before_tests.ts'],
          fileParallelism: false,
          // after all others: a window manager that gets no time of its own hands the focus about
          sequence: { groupOrder: 1 },
        },
      },
      {
        extends: true,
        optimizeDeps: { include: ['vue', 'element-plus'] },
        test: {
          name: 'pages',
          include: ['src/renderer/**/*.test.ts', 'src/**/*.dom.test.ts'],
          // pages find `shell` and the other bridge objects before their first script runs
          setupFiles: ['src/renderer/shared/testing/fake_bridge.ts'],
          browser: {
            enabled: true,
            headless: true,
            provider: playwright({ launchOptions: { executablePath: chromium } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
    ],
  },
})
