/**
 * Everything that must hold before a change lands: format and lint, types, unused code, the build, unit
 * tests and journeys. What keeps many cores busy has them for itself; a step's output is shown only when it
 * failed. `npm test -- types unit` runs just those steps.
 */
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { root } from './lib/paths.mjs'
import { runScript, SetUpError, setUp } from './lib/set-up.mjs'
import { useOwnTemporaryFolder } from './lib/temporary-folder.mjs'

/** @typedef {{name: string, command: string[], needs?: string, advice: string}} Step */

/** Steps of one stage run side by side; the next stage begins when they have ended. @type {Step[][]} */
const stages = [
  [
    {
      name: 'lint',
      command: [join(root, 'scripts/lint.mjs')],
      advice: '`npx biome check --write` mends what can be mended by itself',
    },
    {
      name: 'types',
      command: ['typescript/bin/tsc', '-b'],
      advice: '`npx tsc -b` shows these errors again',
    },
    {
      name: 'unused',
      command: ['knip/bin/knip.js'],
      advice: 'delete what nothing reaches, or reach it; `npx knip` lists it again',
    },
    {
      name: 'build',
      command: [join(root, 'scripts/build.mjs')],
      advice: '`node scripts/build.mjs` builds again',
    },
  ],
  [
    {
      name: 'unit',
      command: ['vitest/vitest.mjs', 'run', '--project', 'unit'],
      advice: '`npx vitest --project unit` runs them while you work',
    },
  ],
  [
    {
      name: 'journeys',
      command: ['vitest/vitest.mjs', 'run', '--project', 'platform', '--project', 'journeys'],
      needs: 'build',
      advice:
        '`npx vitest run <file>` runs some of them; .cache/failures has the screen and the output of each journey that failed',
    },
  ],
]
const steps = stages.flat()

/** @type {Set<import('node:child_process').ChildProcess>} */
const running = new Set()

/** @param {Step} step @returns {Promise<boolean>} */
const run = ({ name, command: [file = '', ...args], advice }) =>
  new Promise((resolve) => {
    const began = performance.now()
    const program = file.startsWith(root) ? file : join(root, 'node_modules', file)
    const child = spawn(process.execPath, [program, ...args], {
      cwd: root,
      env: { ...process.env, FORCE_COLOR: process.stdout.isTTY ? '1' : '0' },
      // By the channel the tests notice when we are gone.
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    })
    running.add(child)
    /** @type {Buffer[]} */
    const output = []
    child.stdout?.on('data', (chunk) => output.push(chunk))
    child.stderr?.on('data', (chunk) => output.push(chunk))
    child.on('close', (code) => {
      running.delete(child)
      const seconds = ((performance.now() - began) / 1000).toFixed(1)
      if (code === 0) console.log(`✓ ${name} (${seconds} s)`)
      else console.log(`\n✗ ${name} (${seconds} s)\n${Buffer.concat(output)}\n→ ${advice}\n`)
      resolve(code === 0)
    })
  })

for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']))
  process.on(signal, () => {
    for (const child of running) child.kill(signal)
    process.exit(1)
  })

await runScript(async () => {
  setUp()
  const wanted = process.argv.slice(2)
  const unknown = wanted.filter((name) => !steps.some((step) => step.name === name))
  if (unknown.length > 0)
    throw new SetUpError(
      `No step "${unknown.join('", "')}". There are: ${steps.map(({ name }) => name).join(', ')}.`,
    )
  useOwnTemporaryFolder()
  const needed = steps.flatMap(({ name, needs }) => (needs && wanted.includes(name) ? [needs] : []))
  /** @param {Step} step */
  const isWanted = ({ name }) => wanted.length === 0 || wanted.includes(name) || needed.includes(name)

  /** @type {Set<string>} */
  const failed = new Set()
  for (const stage of stages)
    await Promise.all(
      stage.filter(isWanted).map(async (step) => {
        const isReady = !step.needs || !failed.has(step.needs)
        if (!isReady) console.log(`– ${step.name} left out: ${step.needs} failed`)
        if (!isReady || !(await run(step))) failed.add(step.name)
      }),
    )
  if (failed.size > 0) process.exitCode = 1
})
