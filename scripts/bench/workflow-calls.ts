import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { playModel } from '../../platform/llama-server/testing/played-model.ts'
import { Norvanta, offerModels } from '../../tests/harness/index.ts'
import { startBareAssistant } from './bare-assistant.ts'
import { type Measurement, medianOf, medianTimes } from './measurement.ts'

const CALLS = 10
/** Both become faster over the first thirty or so. */
const RUNS = 60

/** Has the model look into one folder after another, and then say that it is done. */
export const playSearch = (folder: string) => {
  for (let call = 0; call < CALLS; call++) mkdirSync(join(folder, `${call}`), { recursive: true })
  return playModel(({ last, messages }) => {
    if (last === 'ok') return {}
    const asked = messages.findLastIndex(({ role }) => role === 'user')
    const call = messages.slice(asked).filter(({ role }) => role === 'tool').length
    return call < CALLS
      ? { calls: [{ name: 'list_directory', arguments: { dirPath: join(folder, `${call}`) } }] }
      : { calls: [{ name: 'respond_to_user', arguments: { message: 'There is nothing.' } }] }
  })
}

/** The time from a window's request to the last thing that it hears of the run, in milliseconds. */
export const runFromWindow = (page: Page): Promise<number> =>
  page.evaluate(`new Promise((resolve, reject) => {
      let hasBegun = false
      const ends = [
        norvanta.on('workflow-error', ({ message }) => reject(new Error(message))),
        norvanta.on('workflow-active-session', ({ isRunning }) => {
          // The end of the one before may still be on its way.
          hasBegun ||= isRunning
          if (isRunning || !hasBegun) return
          for (const end of ends) end()
          resolve(performance.now() - began)
        }),
      ]
      const began = performance.now()
      norvanta.send('workflow-start', { requestId: crypto.randomUUID(), goal: 'Look into my folders' })
    })`)

const prepareNorvanta = async (norvanta: Norvanta, askPort: number) => {
  await norvanta.start()
  const page = await norvanta.window()
  await page.getByRole('link', { name: 'Create Account' }).waitFor()
  await offerModels(norvanta, page, [{ name: 'gemma', rules: [{ askPort }] }])
  return () => runFromWindow(page)
}

export const workflowCalls: Measurement = {
  name: 'workflow-calls',
  about: `A run of ${CALLS} tool calls that a window asks for`,
  unit: 'times the same without the application',
  // The assistant tells some fifty things on the way. Where the framework is played, each costs a tenth of a millisecond.
  goal: 1.25,
  run: async () => {
    const norvanta = await Norvanta.install()
    const model = await playSearch(join(norvanta.folder, 'Folders'))
    try {
      const ask = await prepareNorvanta(norvanta, model.askPort)
      const bare = await startBareAssistant(norvanta.folder, model.askPort)
      const times: number[] = []
      const [, bareTime] = await medianTimes(
        RUNS,
        async () => times.push(await ask()),
        () => bare.run('Look into my folders'),
      ).finally(bare.end)
      const time = medianOf(times.slice(-RUNS))
      return {
        value: time / bareTime,
        baseline: `${Math.round(time)} ms; without it: ${Math.round(bareTime)} ms`,
      }
    } finally {
      await norvanta.uninstall()
      model.close()
    }
  },
}
