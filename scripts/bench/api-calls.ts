import { join } from 'node:path'
import type { AutomateServerState } from '#shared/automation'
import { installSignedIn, serveModels } from '../../tests/harness/index.ts'
import { type Measurement, medianTimes } from './measurement.ts'
import { playSearch, runFromWindow } from './workflow-calls.ts'

const RUNS = 20

export const apiCalls: Measurement = {
  name: 'api-calls',
  about: 'A run of 10 tool calls that another program asks for by HTTP',
  unit: 'times the same from a window',
  goal: 1.1,
  run: async () => {
    const { norvanta } = await installSignedIn()
    const model = await playSearch(join(norvanta.folder, 'Folders'))
    try {
      serveModels(norvanta, [{ name: 'gemma', rules: [{ askPort: model.askPort }] }])
      await norvanta.start()
      const page = await norvanta.window()
      const { endpoint, token } = await page.evaluate<AutomateServerState>(
        "norvanta.invoke('automation-api-set-enabled', true)",
      )
      const ask = async () => {
        const response = await fetch(`${endpoint}/v1/runs`, {
          method: 'POST',
          headers: { authorization: `Bearer ${token}` },
          body: JSON.stringify({ prompt: 'Look into my folders' }),
        })
        if (!response.ok) throw new Error(await response.text())
        await response.text()
      }
      // The first one fetches the model.
      await ask()
      const [time, windowTime] = await medianTimes(RUNS, ask, () => runFromWindow(page))
      return {
        value: time / windowTime,
        baseline: `${Math.round(time)} ms; from a window: ${Math.round(windowTime)} ms`,
      }
    } finally {
      await norvanta.uninstall()
      model.close()
    }
  },
}
