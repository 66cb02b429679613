import { join } from 'node:path'
import { defineConfig } from 'vitest/config'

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
        },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          testTimeout: 120_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
})
