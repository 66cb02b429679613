import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { playModel } from '../../platform/llama-server/testing/played-model.ts'
import { eventually, Norvanta, offerModels } from '../../tests/harness/index.ts'
import { type Measurement, medianOf } from './measurement.ts'

const STEPS = 200
/** So many around the second step, and around the last one. */
const SEVERAL = 10
/** What a run keeps of texts at the most. */
const SAVED_CHARS = 400_000

const now = () => performance.timeOrigin + performance.now()

/** How long each step takes from the model's word to a window, in milliseconds. */
const timesOfSteps = async (norvanta: Norvanta): Promise<readonly number[]> => {
  const folder = join(norvanta.folder, 'Texts')
  mkdirSync(folder)
  for (let step = 0; step < STEPS; step++)
    writeFileSync(join(folder, `${step}.txt`), `Text ${step}: `.padEnd(SAVED_CHARS / STEPS, 'on and on '))
  const said: number[] = []
  const model = await playModel(({ last }) => {
    if (last === 'ok') return {}
    const step = said.length
    said.push(now())
    return step < STEPS
      ? { calls: [{ name: 'read_user_file', arguments: { filePath: join(folder, `${step}.txt`) } }] }
      : { calls: [{ name: 'respond_to_user', arguments: { message: 'I have read them all.' } }] }
  })
  try {
    await norvanta.start()
    const page = await norvanta.window()
    await page.getByRole('link', { name: 'Create Account' }).waitFor()
    await offerModels(norvanta, page, [{ name: 'gemma', rules: [{ askPort: model.askPort }] }])
    await page.evaluate(`
      window.heard = []
      norvanta.on('workflow-steps', ({ changed }) => {
        for (const { index } of changed) heard[index] ??= performance.timeOrigin + performance.now()
      })
      norvanta.on('workflow-error', ({ message }) => (window.failure = message))
      norvanta.send('workflow-start', { requestId: 'bench', goal: 'Read my texts' })`)
    const heard = await eventually(
      'The last step',
      async () => {
        const failure = await page.evaluate('window.failure')
        if (failure) throw new Error(String(failure))
        const times = await page.evaluate<number[]>('heard')
        return times.length > STEPS ? times : undefined
      },
      600_000,
    )
    return heard.map((time, step) => time - (said[step] ?? 0))
  } finally {
    model.close()
  }
}

export const workflowSteps: Measurement = {
  name: 'workflow-steps',
  about: `The ${STEPS}th step of a run reaches a window, with ${SAVED_CHARS} characters saved, beside the second`,
  unit: 'times',
  goal: 2,
  run: async () => {
    const norvanta = await Norvanta.install()
    try {
      const times = await timesOfSteps(norvanta)
      const first = medianOf(times.slice(1, 1 + SEVERAL))
      const last = medianOf(times.slice(STEPS - SEVERAL, STEPS))
      return {
        value: last / first,
        baseline: `${last.toFixed(1)} ms; the first ones: ${first.toFixed(1)} ms`,
      }
    } finally {
      await norvanta.uninstall()
    }
  },
}
