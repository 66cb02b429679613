import type { GenAIModelConfig } from '#shared/cloud'
import { getUrlFileName } from '#shared/files'
import { MODEL_CONFIGS, type ModelDescriptor } from '#shared/models'

/** The model's id, which also names its folder; empty when the address has no usable file name. */
export const deriveModelCacheDir = (url: string): string => {
  const id = getUrlFileName(url).replace(/\.(?:zip|gguf)$/i, '')
  // A file called "...gguf" would have the folder above all models, and take it along when it is deleted.
  return /^[. ]*$/.test(id) ? '' : id
}

export const isZipUrl = (url: string): boolean => /\.zip$/i.test(getUrlFileName(url))

/** What lets a model see pictures lies beside it under such a name. */
export const isProjectorFileName = (name: string): boolean => /^mmproj(?:[-_.].*)?\.gguf$/i.test(name)

export const descriptorFromApiModel = ({
  fileUrl,
  visionProjectorFileUrl,
  estimatedKBContextCostPerToken,
}: GenAIModelConfig): ModelDescriptor => {
  const id = deriveModelCacheDir(fileUrl)
  return {
    id,
    cacheSubDir: id,
    modelPath: `./${id}`,
    // An archive isn't kept; what it holds is named after the model.
    validationFile: isZipUrl(fileUrl) ? `${id}.gguf` : getUrlFileName(fileUrl),
    isFlatZip: false,
    fileUrl,
    ...(visionProjectorFileUrl && { projectorFileUrl: visionProjectorFileUrl }),
    ...(estimatedKBContextCostPerToken && { estimatedKBContextCostPerToken }),
  }
}

/** Null for a type that Norvanta doesn't know by itself. */
export const descriptorFromModelType = (type: string): ModelDescriptor | null => {
  const config = Object.hasOwn(MODEL_CONFIGS, type) ? MODEL_CONFIGS[type] : undefined
  return config ? { id: type, ...config, fileUrl: '' } : null
}
