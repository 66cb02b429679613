import { z } from 'zod'
import { createLogger } from '#main/node'
import type { GenAIModelConfig } from '#shared/cloud'
import { isWebAddress } from '#shared/lib'
import { deriveModelCacheDir } from './descriptors.ts'

const logger = createLogger('[ModelCatalogue]:')

/** What only helps to choose a model counts as unknown when it can't be right. */
const text = z.string().nullish().catch(null)
const flag = z.boolean().nullish().catch(null)
const amount = z.number().positive().max(Number.MAX_SAFE_INTEGER).nullish().catch(null)

const modelConfig: z.ZodType<GenAIModelConfig> = z.looseObject({
  name: z.string().min(1),
  fileUrl: z.string().refine(isWebAddress),
  fileFormat: z.string(),
  isDisabled: z.boolean(),
  isAvailableForDevice: flag,
  supportsTextInput: flag,
  supportsTools: flag,
  supportsVisionInput: flag,
  visionProjectorFileUrl: text,
  modelFamily: text,
  sizeCode: text,
  parameterCountBillions: amount,
  fileSizeMb: amount,
  estimatedKBContextCostPerToken: amount,
  maxContextTokens: amount,
})

/** The models of a catalogue that can be loaded and stored. One with a fault doesn't take the others along. */
export const usableModels = (catalogue: readonly unknown[]): readonly GenAIModelConfig[] =>
  catalogue.flatMap((entry) => {
    const { data: model, error } = modelConfig.safeParse(entry)
    if (error) logger.warn('A model of the catalogue is left out:', z.prettifyError(error))
    const isUsable =
      model?.fileFormat.toLowerCase() === 'gguf' &&
      !model.isDisabled &&
      deriveModelCacheDir(model.fileUrl) !== ''
    return isUsable ? [model] : []
  })
