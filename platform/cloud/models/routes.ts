import { basename } from 'node:path'
import { z } from 'zod'
import { type GenAIModelConfig, modelEndpoints } from '#shared/cloud'
import type { Downloads } from '../downloads/index.ts'
import { jsonReply, type Router } from '../http/index.ts'
import type { UserApi } from '../session/index.ts'
import type { LibraryFile, LibraryModel, ModelLibrary } from './library.ts'

interface ModelRoutesParts {
  readonly library: ModelLibrary
  readonly downloads: Downloads
  readonly origin: () => string
}

const FILES = '/gen-ai/models'
/** The system and other programs need some memory, too. */
const SPARE_MB = 1024

const hardware = z.object({ clientVersion: z.string(), ramMb: z.coerce.number().optional() })

/** The catalogue of language models for people's own computers, and their files. */
export const addModelRoutes = (router: Router, api: UserApi, parts: ModelRoutesParts): void => {
  const { library, downloads } = parts
  const addressOf = ({ id, path }: LibraryFile) =>
    `${parts.origin()}${FILES}/${id}/${encodeURIComponent(basename(path))}`
  const offer = (model: LibraryModel, ramMb?: number | null): GenAIModelConfig => ({
    ...model.facts,
    name: basename(model.path).replace(/\.gguf$/i, ''),
    fileUrl: addressOf(model),
    isAvailableForDevice: !ramMb || (model.facts.fileSizeMb ?? 0) + SPARE_MB <= ramMb,
    supportsVisionInput: model.projector !== null,
    visionProjectorFileUrl: model.projector && addressOf(model.projector),
  })

  api.answer(modelEndpoints.getAvailableGenAIModels, hardware, async ({ ramMb }) =>
    (await library.models()).map((model) => offer(model, ramMb)),
  )
  api.answer(modelEndpoints.getGenAIModelFamilies, hardware, async () => {
    const families = (await library.models()).map(({ facts }) => facts.modelFamily)
    return [...new Set(families)].map((name) => ({ name }))
  })

  router.add({ method: 'GET', path: `${FILES}/:id/:file` }, async ({ params, request }) => {
    const file = await library.find(params.id ?? '')
    return file ? downloads.reply(request, file.path) : jsonReply(404, ['There is no such model.'])
  })
}
