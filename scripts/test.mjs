/**
 * Everything that must hold before a change lands: format and lint, types, unused code, the build, unit
 * tests and journeys. Steps that don't need each other run side by side; a step's output is shown only
 * when it failed. `npm test -- types unit` runs just those steps.
 */
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { root } from './lib/paths.mjs'
import { runScript, SetUpError, setUp } from './lib/set-up.mjs'

/** @typedef {{name: string, command: string[], after?: string, advice: string}} Step */

/** @type {Step[]} */
const steps = [
  {
    name: 'lint',
    command: ['@biomejs/biome/bin/biome', 'check', '--error-on-warnings'],
    advice: '`npx biome check --write` mends what can be mended by itself',
  },
  { name: 'types', command: ['typescript/bin/tsc', '-b'], advice: '`npx tsc -b` shows these errors again' },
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
  {
    name: 'unit',
    command: ['vitest/vitest.mjs', 'run', '--project', 'unit'],
    advice: '`npx vitest --project unit` runs them while you work',
  },
  {
    name: 'journeys',
    command: ['vitest/vitest.mjs', 'run', '--project', 'journeys'],
    after: 'build',
    advice: '`npx vitest run --project journeys <name>` runs one of them',
  },
]

/** @param {Step} step @returns {Promise<boolean>} */
const run = ({ name, command: [file = '', ...args], advice }) =>
  new Promise((resolve) => {
    const began = performance.now()
    const program = file.startsWith(root) ? file : join(root, 'node_modules', file)
    const child = spawn(process.execPath, [program, ...args], {
      cwd: root,
      env: { ...process.env, FORCE_COLOR: process.stdout.isTTY ? '1' : '0' },
    })
    /** @type {Buffer[]} */
    const output = []
    child.stdout.on('data', (chunk) => output.push(chunk))
    child.stderr.on('data', (chunk) => output.push(chunk))
    child.on('close', (code) => {
      const seconds = ((performance.now() - began) / 1000).toFixed(1)
      if (code === 0) console.log(`✓ ${name} (${seconds} s)`)
      else console.log(`\n✗ ${name} (${seconds} s)\n${Buffer.concat(output)}\n→ ${advice}\n`)
      resolve(code === 0)
    })
  })

await runScript(async () => {
  setUp()
  const wanted = process.argv.slice(2)
  const unknown = wanted.filter((name) => !steps.some((step) => step.name === name))
  if (unknown.length > 0)
    throw new SetUpError(
      `No step "${unknown.join('", "')}". There are: ${steps.map(({ name }) => name).join(', ')}.`,
    )

  /** @type {Map<string, Promise<boolean>>} */
  const results = new Map()
  for (const step of steps) {
    if (wanted.length > 0 && !wanted.includes(step.name)) continue
    const before = step.after ? results.get(step.after) : undefined
    results.set(
      step.name,
      Promise.resolve(before ?? true).then((ready) => {
        if (!ready) console.log(`– ${step.name} left out: ${step.after} failed`)
        return ready && run(step)
      }),
    )
  }
  const passed = await Promise.all(results.values())
  if (passed.includes(false)) process.exitCode = 1
})
