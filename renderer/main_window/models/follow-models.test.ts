// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { FakeBridge, FakeCloud } from '#renderer/testing'
import { modelEndpoints } from '#shared/cloud'
import { syncModelCatalog } from './index.ts'

test('who asks for the models gets them from the cloud, also when they are the same or it is away', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  const told = () =>
    main.sent.splice(0).map(({ args }) => (args[0] as { models: { name: string }[] }).models.length)
  const cloud = new FakeCloud().answer(modelEndpoints.getAvailableGenAIModels, [])
  const end = syncModelCatalog()
  const ask = async () => {
    main.emit('models-catalogue-wanted')
    await vi.waitFor(() => expect(main.sent).not.toEqual([]))
    return told()
  }
  expect(await ask()).toEqual([0])
  expect(await ask()).toEqual([0])
  cloud.answer(modelEndpoints.getAvailableGenAIModels, [
    { name: 'owl', fileUrl: 'http://cloud.test/owl.gguf', fileFormat: 'gguf', isDisabled: false },
  ])
  expect(await ask()).toEqual([1])
  cloud.silence()
  expect(await ask()).toEqual([1])
  end()
})
