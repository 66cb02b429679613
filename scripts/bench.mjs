/**
 * Measures what must be fast and says whether it is: `npm run bench`, or only some of it with
 * `npm run bench -- outline`. The measurements stand in scripts/bench/index.ts.
 */
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { buildAll } from './build.mjs'
import { root } from './lib/paths.mjs'
import { runScript, SetUpError, setUp } from './lib/set-up.mjs'

await runScript(async () => {
  await setUp()
  await buildAll()
  process.chdir(root)
  /** @type {{measurements: readonly import('./bench/measurement.ts').Measurement[]}} */
  const { measurements } = await import(pathToFileURL(join(root, 'dist/bench/index.js')).href)

  const wanted = process.argv.slice(2)
  const names = measurements.map(({ name }) => name)
  const unknown = wanted.filter((name) => !names.includes(name))
  if (unknown.length > 0)
    throw new SetUpError(`No measurement "${unknown.join('", "')}". There are: ${names.join(', ')}.`)

  // What the measured code logs would hide the results.
  const print = console.log
  console.log = console.info = console.debug = console.warn = console.error = () => {}
  for (const { name, about, unit, goal, run } of measurements) {
    if (wanted.length > 0 && !wanted.includes(name)) continue
    // One that breaks says nothing about the others.
    const result = await Promise.resolve()
      .then(run)
      .catch((error) => ({ error }))
    const isMet = 'value' in result && result.value <= goal
    if (!isMet) process.exitCode = 1
    const outcome =
      'value' in result
        ? `${result.value.toFixed(2)} ${unit} (goal: ${goal}; ${result.baseline})`
        : `not measured: ${result.error instanceof Error ? result.error.message.split('\n')[0] : result.error}`
    print(`${isMet ? '✓' : '✗'} ${name}: ${about}: ${outcome}`)
  }
  // A measurement may leave connections open.
  process.exit()
})
