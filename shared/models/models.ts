import type { GenAIModelConfig } from '#shared/cloud'

/** The preferred one if it is there. */
export const selectDefaultOrFirstModel = <Model>(
  models: readonly Model[],
  preferred: Model | null | undefined,
): Model | null => models.find((model) => model === preferred) ?? models[0] ?? null

export const formatFamilyLabel = (family: string): string => `Norvanta ${family}`

/** "Norvanta M (4B parameters, 2.5GB file size)", as far as it is known. */
export const formatModelSizeLabel = ({
  sizeCode,
  parameterCountBillions,
  fileSizeMb,
}: Pick<GenAIModelConfig, 'sizeCode' | 'parameterCountBillions' | 'fileSizeMb'>): string => {
  const details = [
    parameterCountBillions ? `${parameterCountBillions}B parameters` : [],
    fileSizeMb ? `${(fileSizeMb / 1024).toFixed(1)}GB file size` : [],
  ].flat()
  const name = `Norvanta ${sizeCode ?? ''}`.trim()
  return details.length > 0 ? `${name} (${details.join(', ')})` : name
}

/** The name of a model's file; the separator is that of the system which the path comes from. */
export const getModelNameFromPath = (path: string, separator: string): string =>
  path.split(separator).at(-1) ?? path

/** How far a text is on that a model works through piece by piece; null while there is nothing to tell. */
export const chunkProgressPercent = (
  progress: { currentChunk?: number | null; totalChunks?: number | null } | null | undefined,
): number | null => {
  const { currentChunk, totalChunks } = progress ?? {}
  return currentChunk && totalChunks ? Math.round((100 * currentChunk) / totalChunks) : null
}
