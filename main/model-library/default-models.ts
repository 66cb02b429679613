import type { GenAIModelConfig } from '#shared/cloud'
import { type DeviceCapabilities, LLAMA_TEXT_GEN_PRIORITY } from '#shared/models'
import { deriveModelCacheDir } from './descriptors.ts'

type Models = readonly GenAIModelConfig[]

const sizeCodes = ['XS', 'S', 'M', 'L', 'XL', 'XXL']

/** How large a model is: each figure counts only where the ones before are equal. */
const sizesOf = ({ parameterCountBillions, fileSizeMb, sizeCode }: GenAIModelConfig) => {
  const place = sizeCodes.indexOf(sizeCode ?? '') + 1
  return [parameterCountBillions ?? null, fileSizeMb ?? null, place || null]
}

/** Below 0 when the first model is the smaller one. */
const compareSizes = (one: GenAIModelConfig, other: GenAIModelConfig, unknown: number): number => {
  const others = sizesOf(other)
  for (const [index, size] of sizesOf(one).entries()) {
    const [first, second] = [size ?? unknown, others[index] ?? unknown]
    if (first !== second) return first - second
  }
  return 0
}

const isUsable = ({ isAvailableForDevice, supportsTextInput }: GenAIModelConfig) =>
  isAvailableForDevice !== false && supportsTextInput !== false

/** Models of a family, or all when it has none. */
export const restrictToFamily = (models: Models, family?: string | null): Models => {
  const members = family ? models.filter(({ modelFamily }) => modelFamily === family) : []
  return members.length > 0 ? members : models
}

export const findBuiltInModel = (models: Models): GenAIModelConfig | undefined =>
  models.find(({ fileUrl }) => deriveModelCacheDir(fileUrl) === LLAMA_TEXT_GEN_PRIORITY[0])

/** That of the model which runs unless somebody chose another; it also has members for smaller computers. */
export const defaultModelFamily = (models: Models): string | null | undefined =>
  findBuiltInModel(models)?.modelFamily

export const selectLargestAvailableModel = (models: Models): GenAIModelConfig | null =>
  models.filter(isUsable).toSorted((one, other) => compareSizes(other, one, 0))[0] ?? null

const weakNames = /atom|celeron|pentium|athlon|core\s*m|a[ -]?series|fx[- ]?\d/

/** The generation of an Intel processor, by its name. */
const intelGeneration = (name: string): number | null => {
  const [, told] = /\b(\d{1,2})(?:st|nd|rd|th)\s+gen\b/.exec(name) ?? []
  if (told) return Number(told)
  const [, model = ''] = /\bi[3579][- ](\d{4,5})(?!\d)/.exec(name) ?? []
  if (!model) return null
  // The first generation had three digits, so "i7-1065G7" is of the tenth.
  return Number(model.slice(0, model.length === 5 || model.startsWith('1') ? 2 : 1))
}

const ryzenGeneration = (name: string): number | null => {
  const [, generation] = /\bryzen\s+[3579]\s+(\d)\d{3,4}(?!\d)/.exec(name) ?? []
  return generation ? Number(generation) : null
}

/** Whether a large model would keep this processor busy for too long. */
const isLegacyProcessor = ({ npuAvailable, cpuCores, cpuName, cpuVendor }: DeviceCapabilities): boolean => {
  if (npuAvailable) return false
  if (cpuCores >= 1 && cpuCores <= 4) return true
  const name = cpuName.toLowerCase()
  if (weakNames.test(name)) return true
  if (cpuVendor === 'intel') return (intelGeneration(name) ?? Number.POSITIVE_INFINITY) <= 8
  return cpuVendor === 'amd' && (ryzenGeneration(name) ?? Number.POSITIVE_INFINITY) <= 2
}

/** The smallest model for an old processor; null for all others. */
export const selectLegacyDeviceDefaultModel = (
  models: Models,
  capabilities: DeviceCapabilities,
): GenAIModelConfig | null => {
  if (!isLegacyProcessor(capabilities)) return null
  const candidates = models.filter((model) => isUsable(model) && sizesOf(model).some((size) => size !== null))
  return candidates.toSorted((one, other) => compareSizes(one, other, Number.MAX_VALUE))[0] ?? null
}
