import { LIB_VERSION } from '#shared/build'
import type { RestClient } from '../rest/index.ts'
import { type ModelFamilyQuery, type ModelHardware, modelEndpoints } from './models.ts'

/** In the order in which the catalogue is asked. */
const hardwareOf = ({ ramMb, hasGpu, hasNpu, gpuType, npuType, vramMb }: ModelHardware): ModelHardware => ({
  ramMb,
  hasGpu,
  hasNpu,
  gpuType,
  npuType,
  vramMb,
})

/** The catalogue of language models that run on the person's own computer. */
export class ModelClient {
  readonly #rest: RestClient

  constructor(rest: RestClient) {
    this.#rest = rest
  }

  getAvailableGenAIModels = (hardware: ModelHardware) =>
    this.#rest.call(modelEndpoints.getAvailableGenAIModels, {
      ...hardwareOf(hardware),
      clientVersion: LIB_VERSION,
    })

  getGenAIModelFamilies = ({ inferencePlatform, fileFormat, ...hardware }: ModelFamilyQuery) =>
    this.#rest.call(modelEndpoints.getGenAIModelFamilies, {
      ...hardwareOf(hardware),
      inferencePlatform,
      fileFormat,
      clientVersion: LIB_VERSION,
    })
}
