import { createLogger } from '#main/node'
import { type AutomateModelSelector, matchAutomateModelSelector } from '#shared/automation'
import type { GenAIModelConfig } from '#shared/cloud'
import { messageOf } from '#shared/lib'

const logger = createLogger('[ModelDownloadManager]:')

/** Fails for a model with which the assistant can't work here, saying why. */
export const requireAutomateModel = ({
  name,
  isAvailableForDevice,
  supportsTools,
}: GenAIModelConfig): void => {
  if (isAvailableForDevice === false) throw new Error(`Model is not compatible with this device: ${name}`)
  if (!supportsTools) throw new Error(`Model is not marked as tool-capable: ${name}`)
}

/** The model that was named when the application was started, for as long as it runs. */
export class LaunchChoice {
  #selector: AutomateModelSelector | null = null
  #name: string | undefined
  #error: string | undefined

  get name(): string | undefined {
    return this.#name
  }

  /** Why there is no model of that kind. */
  get error(): string | undefined {
    return this.#error
  }

  select(selector: AutomateModelSelector): void {
    this.#selector = selector
  }

  /** Each catalogue may have it, or have it no longer. */
  findIn(models: readonly GenAIModelConfig[]): void {
    if (!this.#selector) return
    this.#name = undefined
    this.#error = undefined
    try {
      const model = matchAutomateModelSelector(models, this.#selector)
      requireAutomateModel(model)
      this.#name = model.name
      logger.info(`launch model override = ${JSON.stringify(model.name)}`)
    } catch (error) {
      this.#error = messageOf(error)
      logger.error(`invalid launch model selector: ${this.#error}`)
    }
  }
}
