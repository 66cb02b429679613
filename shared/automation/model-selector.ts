/** Names one model of the catalogue by what is known of it. What is missing or empty sets no condition. */
export interface AutomateModelSelector {
  readonly modelName?: string
  readonly family?: string
  readonly sizeCode?: string
}

interface SelectableModel {
  readonly name: string
  readonly modelFamily?: string | null
  readonly sizeCode?: string | null
}

const isSame = (wanted: string | undefined, given: string | null | undefined): boolean => {
  const text = wanted?.trim().toLowerCase()
  return !text || (given ?? '').toLowerCase() === text
}

/** Finds the only model that fits. Fails when there is none, or more than one. */
export const matchAutomateModelSelector = <Model extends SelectableModel>(
  models: readonly Model[],
  { modelName, family, sizeCode }: AutomateModelSelector,
): Model => {
  const [found, ...others] = models.filter(
    (model) =>
      isSame(modelName, model.name) && isSame(family, model.modelFamily) && isSame(sizeCode, model.sizeCode),
  )
  if (!found) throw new Error('No catalog model matches the requested name/family/size')
  if (others.length > 0)
    throw new Error(
      `Model selector is ambiguous; matches: ${[found, ...others].map(({ name }) => name).join(', ')}`,
    )
  return found
}
