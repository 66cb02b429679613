import { AI_INTRO_CHOICE } from '#shared/session'
import type { PracticeRule } from '../../platform/llama-server/practice-model.ts'
import { type PlayedRequest, playModel } from '../../platform/llama-server/testing/played-model.ts'
import { serveModels } from './models.ts'
import type { Norvanta } from './norvanta.ts'

/** What a played model does when it wants a tool. */
export const use = (name: string, args: object = {}): PracticeRule => ({ calls: [{ name, arguments: args }] })

/** How a played model ends a run. */
export const say = (message: string): PracticeRule => use('respond_to_user', { message })

export type Assistant = Awaited<ReturnType<typeof startAssistant>>

type Think = (request: PlayedRequest) => PracticeRule | Promise<PracticeRule>

/**
 * Starts Norvanta with the assistant in front of a person who has signed in. The test plays its model: `think`
 * decides on each step of a run.
 */
export const startAssistant = async (norvanta: Norvanta, think: Think, { readsImages = false } = {}) => {
  // It is made ready with a word that asks for nothing.
  const model = await playModel((request) => (request.last === 'ok' ? {} : think(request)))
  norvanta.atEnd(model.close)
  serveModels(norvanta, [
    { name: 'gemma', rules: [{ askPort: model.askPort }], readsImages },
    ...(readsImages ? [{ name: 'mmproj-gemma', rules: [] }] : []),
  ])
  await norvanta.start()
  const panel = await norvanta.window('/panel')
  await panel.evaluate(`localStorage.setItem("${AI_INTRO_CHOICE}", "accepted")`)
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('tab', { name: 'Automate' }).click()
  const ask = async (goal: string): Promise<void> => {
    const field = panel.locator('#panel-composer-input')
    await field.fill(goal)
    await field.press('Enter')
  }
  return { panel, model, ask }
}
