import { beforeEach, expect, test } from 'vitest'
import type { GenAIModelConfig } from '#shared/cloud'
import type { DeviceCapabilities, ModelDescriptor } from '#shared/models'
import { selectLargestAvailableModel, selectLegacyDeviceDefaultModel } from './default-models.ts'
import { deriveModelCacheDir, isProjectorFileName } from './descriptors.ts'
import { ModelChoice } from './model-choice.ts'

const model = (name: string, more: Partial<GenAIModelConfig> = {}): GenAIModelConfig => ({
  name,
  fileUrl: `https://models.test/files/${name}.gguf?signed=a/b`,
  fileFormat: 'gguf',
  isDisabled: false,
  ...more,
})
const computer = (more: Partial<DeviceCapabilities> = {}) =>
  ({ npuAvailable: false, cpuCores: 16, cpuName: '', cpuVendor: 'unknown', ...more }) as DeviceCapabilities

class Choice extends ModelChoice {
  readonly here = new Set<string>()
  readonly underWay = new Map<string, Promise<unknown>>()
  isDescriptorDownloaded = async ({ id }: ModelDescriptor) => this.here.has(id)
  protected downloadUnderWay = (id: string) => this.underWay.get(id)
}

let device: DeviceCapabilities
let choice: Choice
beforeEach(() => {
  device = computer()
  choice = new Choice(async () => device)
})
const selected = async (isExplicit: boolean) => (await choice.getSelectedModel(isExplicit))?.id ?? null

test('only models that can be loaded and stored count', async () => {
  await choice.receiveCatalogue([
    model('owl', { fileFormat: 'GGUF' }),
    model('other', { fileFormat: 'onnx' }),
    model('gone', { isDisabled: true }),
    model('outside', { fileUrl: 'https://models.test/..%2F..%2Fdocuments' }),
  ])
  expect(choice.getGenAIModelReferenceModels()?.map(({ name }) => name)).toEqual(['owl'])
})

test('a model with a fault in its entry doesn’t take the others along', async () => {
  await choice.receiveCatalogue([
    null,
    { ...model('a'), fileFormat: null },
    model('b', { fileUrl: 'file:///etc/b.gguf' }),
    { ...model('large'), fileSizeMb: -5, estimatedKBContextCostPerToken: 'much' },
    model('owl', { fileSizeMb: 4000 }),
  ] as never)
  expect(choice.getGenAIModelReferenceModels()).toMatchObject([
    { name: 'large', fileSizeMb: null, estimatedKBContextCostPerToken: null },
    { name: 'owl', fileSizeMb: 4000 },
  ])
})

test.each([
  ['https://a.test/x/gemma-4-E4B-it-Q4_K_M.gguf?a=1/2#c', 'gemma-4-E4B-it-Q4_K_M'],
  ['https://a.test/my%20owl.ZIP', 'my owl'],
  ['https://a.test/100%.gguf', '100%'],
  ['https://a.test/%2E%2E', ''],
  ['https://a.test/..%5C..%5Cowl.gguf', ''],
  ['https://a.test/...gguf', ''],
  ['https://a.test/.%20.gguf', ''],
  ['https://a.test/', ''],
])('%s is kept as "%s"', (url, id) => expect(deriveModelCacheDir(url)).toBe(id))

test('what lets a model see is known by its name', () => {
  const names = [
    'mmproj.gguf',
    'MMPROJ-owl.GGUF',
    'mmproj_a.gguf',
    'mmprojector.gguf',
    'owl-mmproj.gguf',
    'mmproj-owl.part',
  ]
  expect(names.map(isProjectorFileName)).toEqual([true, true, true, false, false, false])
})

const builtIn = 'gemma-4-E4B-it-Q4_K_M'
test('without a choice the default runs, and where it can’t, the largest of its family that can', async () => {
  const family = [
    model('huge', { modelFamily: 'Gem', parameterCountBillions: 30, isAvailableForDevice: false }),
    model('small', { modelFamily: 'Gem', parameterCountBillions: 1 }),
    model('middle', { modelFamily: 'Gem', parameterCountBillions: 4 }),
    model('stranger', { modelFamily: 'Owl', parameterCountBillions: 12 }),
  ]
  await choice.receiveCatalogue([...family, model(builtIn, { modelFamily: 'Gem' })])
  expect(await selected(true)).toBe(builtIn)
  await choice.receiveCatalogue([
    ...family,
    model(builtIn, { modelFamily: 'Gem', isAvailableForDevice: false }),
  ])
  expect(await selected(true)).toBe('middle')
  // A name that the catalogue lacks leads to the default, not to the preferred model.
  choice.setPreferredModelName('small')
  expect([choice.resolvePreferredOrDefault().id, choice.resolvePreferredOrDefault('lost').id]).toEqual([
    'small',
    'middle',
  ])
})

test('a model runs only while the catalogue offers it', async () => {
  expect([await selected(true), await selected(false), choice.hasModelCatalog]).toEqual([null, null, false])
  const ready = choice.whenModelCatalogReady()
  await choice.receiveCatalogue([])
  await ready
  expect([await selected(true), choice.hasModelCatalog]).toEqual([null, true])
})

test('an old processor gets the smallest model of the family, unless the person prefers another', async () => {
  device = computer({ cpuCores: 4 })
  void choice.receiveCatalogue([
    model('large', { parameterCountBillions: 12 }),
    model('small', { parameterCountBillions: 1 }),
    model('middle', { parameterCountBillions: 4 }),
  ])
  // Also for somebody who asks at once.
  expect(await selected(true)).toBe('small')
  choice.setPreferredModelName('middle')
  expect(await selected(true)).toBe('middle')
})

test('a start without anybody waiting takes what is here: the preferred model, else the best', async () => {
  await choice.receiveCatalogue([
    model('too large', { parameterCountBillions: 30, isAvailableForDevice: false }),
    model('small', { parameterCountBillions: 1 }),
    model('middle', { parameterCountBillions: 4 }),
    model('wanted', { parameterCountBillions: 2 }),
  ])
  choice.setPreferredModelName('wanted')
  expect(await selected(false)).toBeNull()
  expect(await choice.hasRuntimeModel()).toBe(false)
  choice.here.add('too large')
  expect(await choice.hasRuntimeModel()).toBe(true)
  expect(await selected(false)).toBe('too large')
  choice.here.add('small').add('middle')
  expect(await selected(false)).toBe('middle')
  choice.underWay.set('wanted', Promise.reject(new Error('cut')))
  expect(await selected(false)).toBe('middle')
  // Whoever can do without a model doesn't wait for this one.
  expect(await choice.hasRuntimeModel()).toBe(false)
  choice.underWay.set('wanted', Promise.resolve())
  expect(await selected(false)).toBe('wanted')
})

test('a model is found by its name, its id and its type, and by nothing else', async () => {
  await choice.receiveCatalogue([model('Owl', { fileUrl: 'https://models.test/owl-4b.gguf' })])
  expect(['Owl', 'owl-4b', builtIn].map((name) => choice.resolveDescriptor(name).id)).toEqual([
    'owl-4b',
    'owl-4b',
    builtIn,
  ])
  expect(() => choice.resolveDescriptor('toString')).toThrow('Unknown model: toString')
})

test.each<[boolean, string, Partial<DeviceCapabilities>]>([
  [true, 'Intel(R) Core(TM) i7-8650U CPU @ 1.90GHz', { cpuVendor: 'intel', cpuCores: 8 }],
  [false, 'Intel(R) Core(TM) i7-10510U CPU @ 1.80GHz', { cpuVendor: 'intel' }],
  [false, '11th Gen Intel(R) Core(TM) i7-1165G7 @ 2.80GHz', { cpuVendor: 'intel' }],
  [false, 'Intel(R) Core(TM) i7-1065G7 CPU @ 1.30GHz', { cpuVendor: 'intel' }],
  [true, '8th Gen Intel(R) Core(TM) i9-9999', { cpuVendor: 'intel' }],
  [true, 'AMD Ryzen 5 2500U with Radeon Vega', { cpuVendor: 'amd' }],
  [false, 'AMD Ryzen 7 5800X 8-Core Processor', { cpuVendor: 'amd' }],
  [true, 'AMD FX-8350 Eight-Core Processor', { cpuVendor: 'amd' }],
  [true, 'Intel(R) Celeron(R) N5105', { cpuVendor: 'intel' }],
  [false, 'Intel(R) Celeron(R) with something new', { npuAvailable: true, cpuCores: 2 }],
  [true, 'Anything', { cpuCores: 4 }],
])('that it is old is %s of %s', (isOld, cpuName, more) => {
  const small = model('small', { fileSizeMb: 900 })
  const large = model('large', { fileSizeMb: 2500 })
  const found = selectLegacyDeviceDefaultModel(
    [large, small, model('unknown')],
    computer({ cpuName, ...more }),
  )
  expect(found).toBe(isOld ? small : null)
  expect(selectLargestAvailableModel([small, large, model('unknown')])).toBe(large)
})
