import { type ModelDownloadManager, requireAutomateModel } from '#main/model-library'
import type { WorkflowChannel } from '#main/workflow'
import { type AutomateModelSelector, matchAutomateModelSelector } from '#shared/automation'
import type { GenAIModelConfig } from '#shared/cloud'
import { getUrlFileName } from '#shared/files'
import { createUUID, isRecord } from '#shared/lib'
import type { AutomateRuns } from '../runs/index.ts'
import { jsonRoute, type RouteHandler, readJsonBody } from '../server/index.ts'

interface AutomateModelsParts {
  readonly models: Pick<
    ModelDownloadManager,
    | 'getGenAIModelReferenceModels'
    | 'getDownloadedModelNames'
    | 'getPreferredModelName'
    | 'getSelectedModel'
    | 'modelNameForDescriptor'
    | 'setSessionPreferredModelName'
  >
  readonly host: Pick<WorkflowChannel, 'getRuntimeInfo' | 'terminateProcess'>
  readonly runs: Pick<AutomateRuns, 'occupy'>
}

const selectorOf = (body: unknown): AutomateModelSelector => {
  const { modelName, family, sizeCode } = isRecord(body) ? body : {}
  for (const [name, value] of Object.entries({ modelName, family, sizeCode }))
    if (value !== undefined && value !== null && typeof value !== 'string')
      throw new Error(`${name} must be a string`)
  return { modelName, family, sizeCode } as AutomateModelSelector
}

/** Language models of this computer, as other programs see and choose them for their runs. */
export class AutomateModels {
  readonly #parts: AutomateModelsParts
  #selected: GenAIModelConfig | null = null

  constructor(parts: AutomateModelsParts) {
    this.#parts = parts
  }

  /** The model that a program has chosen; null when the person's own choice counts. */
  get selection() {
    if (!this.#selected) return null
    const { name, modelFamily, sizeCode, parameterCountBillions, fileSizeMb } = this.#selected
    return {
      name,
      family: modelFamily ?? null,
      sizeCode: sizeCode ?? null,
      parameterCountBillions: parameterCountBillions ?? null,
      fileSizeMb: fileSizeMb ?? null,
    }
  }

  /** Why a run can't go on: it got another model than was chosen, whose files may be gone. */
  problemWith(modelName: string | undefined): string | null {
    const selected = this.#selected
    if (!selected || getUrlFileName(selected.fileUrl) === modelName) return null
    return `The assistant runs another model than the selected one: ${selected.name}`
  }

  /** The person's own choice counts again. */
  forget(): void {
    this.#selected = null
    this.#parts.models.setSessionPreferredModelName()
  }

  async list() {
    const { models } = this.#parts
    const downloaded = new Set(await models.getDownloadedModelNames())
    const selected = models.getPreferredModelName() ?? (await this.#findDefault())
    return (models.getGenAIModelReferenceModels() ?? []).map((model) => ({
      name: model.name,
      family: model.modelFamily ?? null,
      sizeCode: model.sizeCode ?? null,
      parameterCountBillions: model.parameterCountBillions ?? null,
      fileSizeMb: model.fileSizeMb ?? null,
      supportsTools: model.supportsTools,
      availableForDevice: model.isAvailableForDevice !== false,
      downloaded: downloaded.has(model.name),
      selected: model.name === selected,
    }))
  }

  get routes(): readonly RouteHandler[] {
    return [
      jsonRoute('GET', '/v1/automate/models', async () => {
        const data = await this.list()
        return { object: 'list', data, catalog: { modelCount: data.length } }
      }),
      jsonRoute('POST', '/v1/automate/models/select', async ({ request }) => {
        const body = await readJsonBody(request)
        await this.#parts.runs.occupy('An Automate run is active', () => this.#select(selectorOf(body)))
        const models = await this.list()
        return { selected: models.find(({ selected }) => selected) ?? null, models }
      }),
    ]
  }

  /** The model that the next run gets while nobody has chosen one. */
  async #findDefault(): Promise<string | undefined> {
    const { models } = this.#parts
    if (!models.getGenAIModelReferenceModels()) return undefined
    const model = (await models.getSelectedModel(false)) ?? (await models.getSelectedModel(true))
    return model ? models.modelNameForDescriptor(model) : undefined
  }

  async #select(selector: AutomateModelSelector): Promise<void> {
    const { models } = this.#parts
    if (!Object.values(selector).some((value) => value)) {
      if (!this.#selected) return
      await this.#endWorker()
      this.forget()
      return
    }
    const model = matchAutomateModelSelector(models.getGenAIModelReferenceModels() ?? [], selector)
    requireAutomateModel(model)
    const { name } = model
    if (!(await models.getDownloadedModelNames()).includes(name))
      throw new Error(`Model is not downloaded. Select and download it in Norvanta first: ${name}`)
    await this.#endWorker()
    models.setSessionPreferredModelName(name)
    this.#selected = model
  }

  /** The next run begins with another model. */
  async #endWorker(): Promise<void> {
    const { host } = this.#parts
    const { status, workerRunning } = host.getRuntimeInfo()
    if (status !== 'idle' && status !== 'terminated')
      throw new Error(`Cannot switch models while workflow status is ${status}`)
    if (workerRunning)
      await host.terminateProcess({ requestId: `automate-model-${createUUID()}`, reason: 'model-changed' })
  }
}
