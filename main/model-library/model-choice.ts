import { detectDeviceCapabilities } from '#main/model-runtime/device'
import { createLogger } from '#main/node'
import type { GenAIModelConfig } from '#shared/cloud'
import {
  type DeviceCapabilities,
  LLAMA_TEXT_GEN_PRIORITY,
  type ModelDescriptor,
  selectDefaultOrFirstModel,
} from '#shared/models'
import { usableModels } from './catalogue.ts'
import {
  defaultModelFamily,
  findBuiltInModel,
  restrictToFamily,
  selectLargestAvailableModel,
  selectLegacyDeviceDefaultModel,
} from './default-models.ts'
import { deriveModelCacheDir, descriptorFromApiModel, descriptorFromModelType } from './descriptors.ts'
import { LaunchChoice } from './launch-choice.ts'

const logger = createLogger('[ModelDownloadManager]:')
const [BUILT_IN_MODEL] = LLAMA_TEXT_GEN_PRIORITY
const quoted = JSON.stringify

/** The models that the cloud offers for this computer, and which of them runs. */
export abstract class ModelChoice {
  readonly #detectDevice: () => Promise<DeviceCapabilities>
  #catalogue: readonly GenAIModelConfig[] | null = null
  /** Settles when the last catalogue has been worked through. */
  #arrival: Promise<void> = Promise.resolve()
  /** The person's choice. */
  #chosenName: string | undefined
  /** The choice of another program, which goes before it. */
  #sessionName: string | undefined
  readonly launchChoice = new LaunchChoice()
  /** The automatic choice for an old processor. */
  #legacyDefaultName: string | undefined
  readonly #waiting = new Set<() => void>()

  constructor(detectDevice: () => Promise<DeviceCapabilities> = () => detectDeviceCapabilities()) {
    this.#detectDevice = detectDevice
  }

  /** Whether the model's files are here. */
  abstract isDescriptorDownloaded(model: ModelDescriptor): Promise<boolean>
  /** Settles with a download that is under way. */
  protected abstract downloadUnderWay(modelId: string): Promise<unknown> | undefined

  get hasModelCatalog(): boolean {
    return this.#catalogue !== null
  }

  whenModelCatalogReady(): Promise<void> {
    return this.#catalogue ? this.#arrival : this.nextCatalogue()
  }

  /** Settles when another catalogue has arrived. */
  nextCatalogue(): Promise<void> {
    return new Promise((resolve) => this.#waiting.add(resolve))
  }

  /** Whether there is a model to run or to download. Before the first catalogue there may be one. */
  async isModelOffered(): Promise<boolean> {
    return !this.#catalogue || (await this.getSelectedModel(true)) !== null
  }

  /** Null until a window has sent the catalogue. */
  getGenAIModelReferenceModels(): readonly GenAIModelConfig[] | null {
    return this.#catalogue
  }

  /** Takes the place of any earlier catalogue. */
  receiveCatalogue(models: readonly GenAIModelConfig[]): Promise<void> {
    const usable = usableModels(models)
    this.#catalogue = usable
    this.launchChoice.findIn(usable)
    this.#arrival = this.#workThrough(usable)
    return this.#arrival
  }

  async #workThrough(models: readonly GenAIModelConfig[]): Promise<void> {
    const capabilities = await this.#detectDevice().catch(() => null)
    if (this.#catalogue !== models) return
    const family = restrictToFamily(models, defaultModelFamily(models))
    this.#legacyDefaultName = capabilities
      ? selectLegacyDeviceDefaultModel(family, capabilities)?.name
      : undefined
    if (this.#legacyDefaultName)
      logger.info(`legacy CPU detected; automatic model default = ${quoted(this.#legacyDefaultName)}`)
    const waiting = [...this.#waiting]
    this.#waiting.clear()
    for (const resolve of waiting) resolve()
  }

  getPreferredModelName(): string | undefined {
    return this.#sessionName ?? this.launchChoice.name ?? this.#chosenName
  }

  /** Without a name the choice is left to Norvanta. */
  setPreferredModelName(name: string | null): void {
    this.#chosenName = name || undefined
  }

  /** Another program wants its runs to have this model. Without a name the person's choice counts again. */
  setSessionPreferredModelName(name?: string): void {
    this.#sessionName = name
  }

  /** Null where nobody offers a model. With `isExplicit` somebody asked for it, so it may have to be downloaded. */
  async getSelectedModel(isExplicit: boolean): Promise<ModelDescriptor | null> {
    // Before it is known how old the processor is, the choice could fall on gigabytes that it can't run.
    await this.#arrival
    const candidate = isExplicit ? this.resolvePreferredOrDefault() : await this.resolveRuntimeModel()
    return candidate && this.findModelByDescriptor(candidate) ? candidate : null
  }

  /** The model of this name, else the default; the preferred one when no name is given. */
  resolvePreferredOrDefault(name?: string): ModelDescriptor {
    const wanted = name || this.getPreferredModelName() || this.#legacyDefaultName
    const model = (wanted && this.#findModelByName(wanted)) || this.#resolveCatalogDefaultModel()
    return model ? descriptorFromApiModel(model) : builtInDescriptor
  }

  /** A model that is here already; null when a first one has yet to be downloaded. */
  async resolveRuntimeModel(): Promise<ModelDescriptor | null> {
    return (await this.#preferredIfHere()) ?? (await this.#anyThatIsHere())
  }

  /** Whether a model can run without a download that has yet to end. */
  async hasRuntimeModel(): Promise<boolean> {
    const name = this.getPreferredModelName()
    const preferred = name && this.#findModelByName(name)
    if (preferred && this.downloadUnderWay(descriptorFromApiModel(preferred).id)) return false
    return (await this.resolveRuntimeModel()) !== null
  }

  /** Fails with what names no model. */
  resolveDescriptor(nameOrId: string): ModelDescriptor {
    const model =
      this.#catalogue?.find(({ fileUrl }) => deriveModelCacheDir(fileUrl) === nameOrId) ??
      this.#findModelByName(nameOrId)
    const descriptor = model ? descriptorFromApiModel(model) : descriptorFromModelType(nameOrId)
    if (!descriptor) throw new Error(`[ModelDownloadManager]: Unknown model: ${nameOrId}`)
    return descriptor
  }

  /** The catalogue's name of a model, or its id when the catalogue has it no longer. */
  modelNameForDescriptor(model: ModelDescriptor): string {
    return this.findModelByDescriptor(model)?.name ?? model.id
  }

  findModelByDescriptor({ id }: ModelDescriptor): GenAIModelConfig | undefined {
    return this.#catalogue?.find(({ fileUrl }) => deriveModelCacheDir(fileUrl) === id)
  }

  #findModelByName(name: string): GenAIModelConfig | undefined {
    return this.#catalogue?.find((model) => model.name === name)
  }

  #resolveCatalogDefaultModel(): GenAIModelConfig | null {
    const models = this.#catalogue ?? []
    const builtIn = findBuiltInModel(models)
    if (builtIn && builtIn.isAvailableForDevice !== false) return builtIn
    return selectLargestAvailableModel(restrictToFamily(models, defaultModelFamily(models)))
  }

  async #preferredIfHere(): Promise<ModelDescriptor | null> {
    const name = this.getPreferredModelName()
    if (!name) return null
    const model = this.#findModelByName(name)
    if (!model) {
      logger.info(`preferred model ${quoted(name)} not in catalog — falling back`)
      return null
    }
    const descriptor = descriptorFromApiModel(model)
    const label = `${quoted(name)} (id=${quoted(descriptor.id)})`
    if (await this.isDescriptorDownloaded(descriptor)) {
      logger.info(`runtime model = preferred ${label}`)
      return descriptor
    }
    const underWay = this.downloadUnderWay(descriptor.id)
    if (underWay) {
      logger.info(`preferred model ${label} download in progress — waiting`)
      const hasArrived = await underWay.then(
        () => true,
        () => false,
      )
      if (hasArrived) return descriptor
    }
    logger.info(`preferred model ${label} not downloaded — falling back`)
    return null
  }

  async #anyThatIsHere(): Promise<ModelDescriptor | null> {
    if (!this.#catalogue) {
      logger.info('catalog not yet synced — holding off on the built-in default fallback')
      return null
    }
    const here: GenAIModelConfig[] = []
    for (const model of this.#catalogue)
      if (await this.isDescriptorDownloaded(descriptorFromApiModel(model))) here.push(model)
    const available = here.filter(({ isAvailableForDevice }) => isAvailableForDevice !== false)
    const model = selectDefaultOrFirstModel(
      available.length > 0 ? available : here,
      this.#resolveCatalogDefaultModel(),
    )
    if (!model) {
      logger.info('no usable downloaded model available — skipping warm (download is explicit)')
      return null
    }
    const descriptor = descriptorFromApiModel(model)
    logger.info(`runtime model = ${quoted(model.name)} (id=${quoted(descriptor.id)})`)
    return descriptor
  }
}

const builtInDescriptor = descriptorFromModelType(BUILT_IN_MODEL) as ModelDescriptor
