import type { GenAIModelConfig } from '#shared/cloud'
import type { ModelHead } from './gguf-head.ts'

/** What the catalogue says of a model, as far as its file tells it. */
export type ModelFacts = Omit<GenAIModelConfig, 'name' | 'fileUrl'>

const MIB = 1024 * 1024
/** Two bytes for each number that the model keeps. */
const BYTES_PER_VALUE = 2
const sizeCodes = [
  [1.5, 'XS'],
  [4.5, 'S'],
  [10, 'M'],
  [20, 'L'],
  [40, 'XL'],
] as const

export const describeModel = (head: ModelHead, size: number): ModelFacts => {
  const text = (name: string) => {
    const value = head.get(name)
    return typeof value === 'string' ? value : undefined
  }
  const architecture = text('general.architecture') ?? ''
  const fact = (name: string) => head.get(`${architecture}.${name}`)
  const number = (name: string) => {
    const value = fact(name)
    return typeof value === 'number' ? value : undefined
  }
  const billions = billionsIn(text('general.size_label'))
  const template = text('tokenizer.chat_template')
  return {
    fileFormat: 'gguf',
    isDisabled: false,
    supportsTextInput: true,
    // A model that plays its part calls tools when it is told to.
    supportsTools: architecture === 'practice' || (template?.includes('tools') ?? false),
    modelFamily: text('general.basename') ?? architecture,
    sizeCode: billions ? (sizeCodes.find(([most]) => billions <= most)?.[1] ?? 'XXL') : null,
    parameterCountBillions: billions,
    fileSizeMb: Math.max(1, Math.round(size / MIB)),
    maxContextTokens: number('context_length') ?? null,
    estimatedKBContextCostPerToken: kibPerToken(number, fact('attention.head_count_kv')),
  }
}

/** "4B", "E2B", "270M" or "8x7B". */
const billionsIn = (label = ''): number | null => {
  const [, times = '1', amount, unit] = /(?:(\d+)x)?(\d+(?:\.\d+)?)([BM])/i.exec(label) ?? []
  return amount ? (Number(times) * Number(amount)) / (unit?.toUpperCase() === 'M' ? 1000 : 1) : null
}

/** What the model remembers of one token, over all its layers. */
const kibPerToken = (
  number: (name: string) => number | undefined,
  heads: ReturnType<ModelHead['get']>,
): number | null => {
  const layers = number('block_count')
  const allHeads = number('attention.head_count')
  const width = number('embedding_length')
  if (!layers || !allHeads || !width) return null
  const perHead = width / allHeads
  const kept = (number('attention.key_length') ?? perHead) + (number('attention.value_length') ?? perHead)
  const headsOfLayers = Array.isArray(heads)
    ? heads.reduce((sum: number, count: number) => sum + count, 0)
    : layers * (typeof heads === 'number' ? heads : allHeads)
  return Math.ceil((headsOfLayers * kept * BYTES_PER_VALUE) / 1024)
}
