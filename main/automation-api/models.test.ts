import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { begins, forks, report, say, sent, until } from '#main/workflow/testing'
import type { GenAIModelConfig } from '#shared/cloud'
import { api, ask, begun, buildApi, endApi, folder, models, prepareApi } from './testing.ts'

const model = (name: string, more: Partial<GenAIModelConfig> = {}) =>
  ({
    name,
    fileUrl: `https://files.example/${name}.gguf`,
    fileFormat: 'gguf',
    modelFamily: 'birds',
    isDisabled: false,
    supportsTools: true,
    ...more,
  }) satisfies GenAIModelConfig

const catalogue = [
  model('owl', { sizeCode: 'S' }),
  model('eagle', { sizeCode: 'L' }),
  model('lark', { modelFamily: 'small' }),
  model('swan', { supportsTools: false }),
  model('roc', { isAvailableForDevice: false }),
]

beforeEach(async () => {
  await prepareApi()
  await models.receiveCatalogue(catalogue)
  models.setPreferredModelName('eagle')
  for (const name of ['owl', 'lark', 'swan']) {
    mkdirSync(join(folder, 'models', name), { recursive: true })
    writeFileSync(join(folder, 'models', name, `${name}.gguf`), 'GGUF')
  }
})
afterEach(endApi)

const select = async (selector: object) => {
  const response = await ask('POST', '/v1/automate/models/select', selector)
  return { status: response.status, body: await response.json() }
}

test('a program chooses the model of its runs, and the choice of the person stays theirs', async () => {
  const { data } = await (await ask('GET', '/v1/automate/models')).json()
  expect(data).toMatchObject([
    { name: 'owl', downloaded: true, selected: false },
    { name: 'eagle', downloaded: false, selected: true },
    { name: 'lark' },
    { name: 'swan' },
    { name: 'roc', availableForDevice: false },
  ])
  await begins('own')
  report('own', { status: 'completed', message: '' })
  const chosen = select({ family: 'Birds', sizeCode: 's' })
  await until(() => sent('terminate').length).toBe(1)
  forks.latest().emit('exit', 0)
  expect(await chosen).toMatchObject({ status: 200, body: { selected: { name: 'owl' } } })
  expect(models.getPreferredModelName()).toBe('owl')
  expect(await (await ask('GET', '/health')).json()).toMatchObject({
    automateModelSelection: { name: 'owl' },
  })
  expect(await select({})).toMatchObject({ body: { selected: { name: 'eagle' } } })
})

test('without a choice the model of the next run is the selected one', async () => {
  models.setPreferredModelName(null)
  const selected = async () => {
    const { data } = await (await ask('GET', '/v1/automate/models')).json()
    return data.flatMap((one: { name: string; selected: boolean }) => (one.selected ? [one.name] : []))
  }
  const next = await models.getSelectedModel(false)
  expect(next).not.toBeNull()
  expect(await selected()).toEqual([next && models.modelNameForDescriptor(next)])
  expect(await select({})).toMatchObject({ body: { selected: { selected: true } } })
})

test.each([
  [{ family: 'birds' }, 'Model selector is ambiguous; matches: owl, eagle, swan, roc'],
  [{ modelName: ' ' }, 'Model selector is ambiguous'],
  [{ modelName: 'eagle' }, 'Model is not downloaded. Select and download it in Norvanta first: eagle'],
  [{ modelName: 'swan' }, 'Model is not marked as tool-capable: swan'],
  [{ modelName: 'roc' }, 'Model is not compatible with this device: roc'],
  [{ modelName: 5 }, 'modelName must be a string'],
])('%o chooses nothing', async (selector, message) => {
  expect(await select(selector)).toMatchObject({
    status: 400,
    body: { error: { message: expect.stringContaining(message) } },
  })
  expect(models.getPreferredModelName()).toBe('eagle')
})

test('no model changes under a run, and none goes on with another than was chosen', async () => {
  await begins('own')
  report('own', { status: 'completed', message: '' })
  const first = ask('POST', '/v1/runs', { prompt: 'Go' })
  const id = await begun(1)
  expect(await select({})).toMatchObject({ status: 409, body: { error: { type: 'conflict' } } })
  report(id, { status: 'completed', message: 'Done' })
  expect((await first).status).toBe(200)

  // The played assistant always has the owl.
  const chosen = select({ modelName: 'lark' })
  await until(() => sent('terminate').length).toBe(1)
  forks.latest().emit('exit', 0)
  expect((await chosen).status).toBe(200)
  const answer = ask('POST', '/v1/runs', { prompt: 'Go' })
  await until(() => forks.processes.length).toBe(2)
  say({ type: 'ready' })
  await until(() => sent('initialize').length).toBe(2)
  report('', { status: 'idle' })
  expect(await (await answer).json()).toMatchObject({
    error: { message: 'The assistant runs another model than the selected one: lark' },
  })
})

test('the model and the port can be named when the application is started', async () => {
  await api.applyLaunchOptions(['norvanta', '--model=OWL', '--size', '--port', '70000'])
  await models.receiveCatalogue(catalogue)
  expect(models.getPreferredModelName()).toBe('owl')
  await api.applyLaunchOptions(['norvanta', '--family', 'fish'])
  await models.receiveCatalogue(catalogue)
  expect([models.getPreferredModelName(), models.launchChoice.error]).toEqual([
    'eagle',
    'No catalog model matches the requested name/family/size',
  ])
  const other = buildApi()
  await other.applyLaunchOptions(['--port', '4400', '--automate-http-port=4500'])
  expect((await other.server.getState()).preferredPort).toBe(4500)
})
