import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { LlamaBuilds } from '../builds/index.ts'
import { MemoryPools } from '../memory/index.ts'
import { ModelRecommender } from './index.ts'
import {
  type MeasuredModel,
  type RecommendationContext,
  recommendModelPerFamily,
} from './recommend-per-family.ts'

const modelOf = (name: string, fileSizeMb: number, more: Partial<MeasuredModel> = {}): MeasuredModel => ({
  name,
  fileUrl: `https://models.example/${name}.gguf`,
  fileFormat: 'gguf',
  isDisabled: false,
  modelFamily: 'Swift',
  fileSizeMb,
  estimatedKBContextCostPerToken: 64,
  ...more,
})

const card = (totalMb: number, unified = false): RecommendationContext => ({
  pool: { kind: 'gpu', unified, totalMb },
  totalMb: 65_536,
  reading: { totalMb: 65_536, availableMb: 40_000 },
  currentFootprintMb: 0,
})
const processor = (availableMb: number): RecommendationContext => ({
  ...card(0),
  pool: { kind: 'system', unified: true, totalMb: 65_536 },
  reading: { totalMb: 65_536, availableMb },
})

const small = modelOf('small', 2000)
const middle = modelOf('middle', 5000)
const large = modelOf('large', 9000)
const family = [small, large, middle]

test.each([
  ['the largest that holds long work', family, card(14_000), ['middle 131072 q8_0']],
  ['the one that holds most where none does', family, card(7168), ['small 77824 q8_0']],
  ['none that doesn’t fit', [large], card(8192), []],
  ['the largest that holds what a processor can read', family, processor(20_000), ['large 32768 f16']],
  ['a smaller one while memory is scarce', family, processor(8000), ['small 32768 f16']],
  ['one in shared memory', family, card(14_000, true), ['middle 131072 q8_0']],
  [
    'only what runs here',
    [small, { ...middle, isAvailableForDevice: false }],
    card(16_384),
    ['small 131072 f16'],
  ],
  ['only what is offered', [small, { ...middle, isDisabled: true }], card(16_384), ['small 131072 f16']],
  ['nothing unknown', [modelOf('odd', 900, { estimatedKBContextCostPerToken: null })], card(16_384), []],
  [
    'one of each family',
    [small, modelOf('other', 2000, { modelFamily: null, maxContextTokens: 8192 })],
    card(16_384),
    ['small 131072 f16', 'other 8192 f16'],
  ],
])('people are recommended %s', (_, models, context, expected) => {
  const found = recommendModelPerFamily(models, context)
  expect(found.map(({ name, tokens, cacheType }) => `${name} ${tokens} ${cacheType}`)).toEqual(expected)
  expect(found.every(({ fits }) => fits)).toBe(true)
})

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-recommend-'))
  vi.spyOn(console, 'info').mockReturnValue()
})
afterEach(() => {
  removeFolder(folder)
  vi.restoreAllMocks()
})

test('a model that is here counts with its real size', async () => {
  const places = { isPackaged: true, appPath: folder, resourcesPath: folder, userData: folder }
  const builds = new LlamaBuilds({ getGPUInfo: async () => ({}) }, places, 'win32')
  const recommender = new ModelRecommender({
    builds,
    pools: new MemoryPools({ platform: 'win32', arch: 'x64' }),
    server: { getEstimatedFootprintMb: () => 0 },
  })
  // The catalogue says that it is far too large for any computer.
  const wrong = modelOf('wrong', 10_000_000, { estimatedKBContextCostPerToken: 1 })
  const modelPath = join(folder, 'model.gguf')
  const recommend = () =>
    recommender.recommendModelsForThisDevice([wrong], async () => ({ modelPath, projectorPath: null }))
  expect(await recommend()).toEqual([])
  writeFileSync(modelPath, 'GGUF')
  expect(await recommend()).toMatchObject([{ name: 'wrong', modelFamily: 'Swift', fits: true }])
})
