/** Journeys run the built programs. Here they are built from today's code before the first one begins. */
import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { TestProject } from 'vitest/node'

const buildProgram = join(import.meta.dirname, '../../../scripts/build.mjs')

const build = async (): Promise<void> => {
  // In the test runner's own environment the windows would be built with React's development version.
  const { NODE_ENV: _, ...env } = process.env
  await promisify(execFile)(process.execPath, [buildProgram], { env })
}

export default async (project: TestProject): Promise<void> => {
  await build()
  project.onTestsRerun(build)
}
