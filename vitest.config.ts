import { join } from 'node:path'
import { defineConfig } from 'vitest/config'

/** What a test waits for comes late on a busy machine; it fails only when it doesn't come at all. */
const expectations = { poll: { timeout: 15_000 } }

/** Unit tests stand beside their code; journeys drive the running application, one at a time. */
export default defineConfig({
  test: {
    projects: [
      {
        // The real package, imported outside its program, would try to download that program.
        resolve: { alias: { electron: join(import.meta.dirname, 'main/shell/testing/electron.ts') } },
        test: {
          name: 'unit',
          include: ['{shared,main,preload,renderer,platform,scripts}/**/*.test.{ts,tsx}'],
          environment: 'node',
          expect: expectations,
        },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: expectations,
        },
      },
    ],
  },
})
