import { endpoint } from '../rest/index.ts'

/** What a computer has for models to run on; what isn't known is left out. */
export interface ModelHardware {
  ramMb?: number | null
  hasGpu?: boolean | null
  hasNpu?: boolean | null
  gpuType?: string | null
  npuType?: string | null
  vramMb?: number | null
}

export interface ModelFamilyQuery extends ModelHardware {
  inferencePlatform?: string | null
  fileFormat?: string | null
}

/** A language model that computers can run themselves. It is passed on whole. */
export interface GenAIModelConfig {
  name: string
  /** Where the model's file is downloaded from. */
  fileUrl: string
  fileFormat: string
  isDisabled: boolean
  /** Missing means that this computer can run it; so it is with everything that is optional here. */
  isAvailableForDevice?: boolean | null
  supportsTextInput?: boolean | null
  supportsTools?: boolean | null
  supportsVisionInput?: boolean | null
  visionProjectorFileUrl?: string | null
  modelFamily?: string | null
  /** "XS" to "XXL". */
  sizeCode?: string | null
  parameterCountBillions?: number | null
  fileSizeMb?: number | null
  estimatedKBContextCostPerToken?: number | null
  maxContextTokens?: number | null
}

/** A request with the client's version, so that an older one gets no model that it can't load. */
type FromVersion<Query> = Query & { clientVersion: string }

export const modelEndpoints = {
  getAvailableGenAIModels: {
    ...endpoint<FromVersion<ModelHardware>, GenAIModelConfig[]>('GET', '/api/ModelReference/genai/available'),
    query: 'form',
  },
  getGenAIModelFamilies: {
    ...endpoint<FromVersion<ModelFamilyQuery>, unknown[]>('GET', '/api/ModelReference/genai/families'),
    query: 'form',
  },
} as const
