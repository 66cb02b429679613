import { descriptorFromModelType } from '#main/model-library'
import type { LlamaBuilds, LlamaLaunchCandidate } from '#main/model-runtime/builds'
import {
  type DeviceCapabilities,
  LLAMA_FLAVORS,
  LLAMA_TEXT_GEN_PRIORITY,
  type LlamaFlavorId,
  type ModelDescriptor,
} from '#shared/models'

/**
 * Developers try a certain build or model, without a catalogue, with these variables: `NORVANTA_FORCE_LLAMA_SERVER`
 * switches it on, `NORVANTA_FORCE_LLAMA_FLAVOR` and `NORVANTA_FORCE_LLAMA_MODEL` choose.
 */
type Environment = Readonly<Partial<Record<string, string>>>

interface ForcedBackend {
  readonly candidates: readonly LlamaLaunchCandidate[]
  readonly model: ModelDescriptor
}

const isFlavor = (id: string | null): id is LlamaFlavorId => id !== null && Object.hasOwn(LLAMA_FLAVORS, id)

export const isForceLlamaServer = ({ NORVANTA_FORCE_LLAMA_SERVER = '' }: Environment): boolean =>
  ['1', 'true', 'yes'].includes(NORVANTA_FORCE_LLAMA_SERVER)

export const resolveForcedLlamaServerBackend = async (
  builds: LlamaBuilds,
  capabilities: DeviceCapabilities,
  { NORVANTA_FORCE_LLAMA_FLAVOR: forced, NORVANTA_FORCE_LLAMA_MODEL }: Environment,
): Promise<ForcedBackend> => {
  const vendors = await builds.detectGpuVendors()
  const flavorId = forced || builds.selectLlamaFlavor(capabilities, vendors)
  if (!isFlavor(flavorId))
    throw new Error('[InferenceChannel]: No runnable llama.cpp flavor available for this device')
  const type = NORVANTA_FORCE_LLAMA_MODEL || LLAMA_TEXT_GEN_PRIORITY[0]
  const model = descriptorFromModelType(type)
  if (!model) throw new Error(`[InferenceChannel]: Unknown model: ${type}`)
  if (!forced) return { model, candidates: builds.resolveLaunchCandidates(capabilities, vendors) }

  const serverBinaryPath = builds.serverBinaryPath(flavorId)
  if (!serverBinaryPath)
    throw new Error(`[InferenceChannel]: No llama-server binary found for forced flavor ${flavorId}`)
  const { accelerator } = LLAMA_FLAVORS[flavorId]
  const gpuLayers = accelerator === 'cpu' ? 0 : 'auto'
  return { model, candidates: [{ flavorId, serverBinaryPath, accelerator, gpuLayers }] }
}
