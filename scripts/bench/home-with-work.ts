import type { Page } from 'playwright-core'
import { getUserIdFromAccessToken } from '#shared/session'
import { writeHistory } from '../../tests/harness/history.ts'
import { installSignedIn } from '../../tests/harness/index.ts'
import { fastest, type Start, start } from './first-window.ts'
import type { Measurement } from './measurement.ts'

const ROUNDS = 5
const ITEMS = 200

const names = (kind: string) => Array.from({ length: ITEMS }, (_, index) => `${kind} ${index + 1}`)

/** Runs in the page of somebody who has been at work for a long time. */
const fill = (page: Page) =>
  page.evaluate(`(async () => {
    const input = { goal: 'Write', context: null, attachments: [], selectedSkillIds: [], selectedMcpServerIds: [], mode: 'auto' }
    const schedule = { kind: 'once', runAt: Date.now() + 86_400_000 }
    for (const name of ${JSON.stringify(names('Project'))}) await norvanta.invoke('projects-create', { name })
    for (const name of ${JSON.stringify(names('Task'))})
      await norvanta.invoke('scheduled-tasks-create', { name, input, schedule })
  })()`)

/** Somebody has pressed something on the page, and it has answered. */
const use = async (page: Page) => {
  await page.getByRole('button', { name: 'View more' }).first().click()
  await page.getByRole('dialog').waitFor()
}

export const homeWithWork: Measurement = {
  name: 'home-with-work',
  about: `From the start to a home page that can be used, with ${ITEMS} projects, tasks and sessions`,
  unit: 'times the same with none',
  goal: 1.1,
  async run() {
    const busy = await installSignedIn()
    const idle = await installSignedIn()
    const starts = { busy: [] as Start[], idle: [] as Start[] }
    try {
      await writeHistory(
        busy.norvanta,
        getUserIdFromAccessToken(busy.person.accessToken) ?? '',
        names('Session').map((title) => ({ title, metadata: { schemaVersion: 1, taskType: 'generate' } })),
      )
      await busy.norvanta.start()
      const page = await busy.norvanta.window()
      await fill(page)
      await page.getByRole('link', { name: 'Session 1', exact: true }).waitFor()
      await busy.norvanta.quit()
      // Both have been started before.
      await start(idle.norvanta, use)
      for (let round = 0; round < ROUNDS; round++) {
        starts.idle.push(await start(idle.norvanta, use))
        starts.busy.push(await start(busy.norvanta, use))
      }
    } finally {
      await busy.norvanta.uninstall()
      await idle.norvanta.uninstall()
    }
    const [time, idleTime] = [fastest(starts.busy).total, fastest(starts.idle).total]
    return {
      value: time / idleTime,
      baseline: `${time.toFixed(0)} ms; with none: ${idleTime.toFixed(0)} ms`,
    }
  },
}
