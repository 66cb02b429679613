import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

/** What a test waits for comes late on a busy machine; it fails only when it doesn't come at all. */
const patient = { testTimeout: 180_000, hookTimeout: 180_000, expect: { poll: { timeout: 30_000 } } }

/**
 * Whoever starts programs keeps two cores busy, so half as many as there are run side by side, once the unit
 * tests are through.
 */
const withPrograms = {
  globalSetup: 'tests/harness/built-programs.ts',
  setupFiles: ['tests/harness/end-with-run.ts'],
  maxWorkers: Math.max(1, Math.floor(availableParallelism() / 2)),
  sequence: { groupOrder: 1 },
}

/** Journeys take longest; when they begin first, the short tests fill what time is left at the end. */
class JourneysFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files)
    const isJourney = ({ project }: TestSpecification) => project.name === 'journeys'
    return [...sorted.filter(isJourney), ...sorted.filter((file) => !isJourney(file))]
  }
}

/** Tests stand beside their code; journeys drive the running application. */
export default defineConfig({
  test: {
    globalSetup: 'tests/harness/test-run.ts',
    sequence: { sequencer: JourneysFirst },
    projects: [
      {
        // The real package, imported outside its program, would try to download that program.
        resolve: { alias: { electron: join(import.meta.dirname, 'main/shell/testing/electron.ts') } },
        test: {
          name: 'unit',
          include: ['{shared,main,preload,renderer,scripts}/**/*.test.{ts,tsx}'],
          environment: 'node',
          // They start no program that could take the process with it, and threads start sooner.
          pool: 'threads',
          expect: { poll: { timeout: 15_000 } },
        },
      },
      {
        test: { name: 'platform', include: ['platform/**/*.test.ts'], ...patient, ...withPrograms },
      },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          ...patient,
          ...withPrograms,
          setupFiles: [...withPrograms.setupFiles, 'tests/harness/failures.ts'],
        },
      },
    ],
  },
})
