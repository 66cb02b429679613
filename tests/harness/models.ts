import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { ModelClient, RestClient } from '#shared/cloud'
import { signUp } from '../../platform/cloud/testing/index.ts'
import { type PracticeModel, practiceModel } from '../../platform/llama-server/practice-model.ts'
import type { Norvanta } from './norvanta.ts'

/** Puts models that play their part where the cloud finds them. */
export const serveModels = ({ folder }: Norvanta, models: readonly PracticeModel[]): void => {
  const modelFolder = join(folder, 'cloud/models')
  mkdirSync(modelFolder, { recursive: true })
  for (const model of models) writeFileSync(join(modelFolder, `${model.name}.gguf`), practiceModel(model))
}

/** Has the cloud offer models that play their part, and the page choose the first of them. */
export const offerModels = async (
  norvanta: Norvanta,
  page: Page,
  models: readonly PracticeModel[],
): Promise<void> => {
  serveModels(norvanta, models)
  const { cloud } = norvanta
  const { accessToken } = await signUp(cloud, 'models@example.com')
  const rest = new RestClient({
    baseUrl: cloud.url,
    isOnline: () => true,
    readAccessToken: () => accessToken,
  })
  const { data } = await new ModelClient(rest).getAvailableGenAIModels({ ramMb: 16_384 })
  const catalogue = { models: data, preferredModelName: models[0]?.name }
  // Nobody is signed in who could tell, and a text would wait for it.
  await page.evaluate(`norvanta.send('workflow-enabled', false)`)
  await page.evaluate(`norvanta.send('models-catalogue', ${JSON.stringify(catalogue)})`)
}
