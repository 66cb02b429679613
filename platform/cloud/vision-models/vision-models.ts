import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { VISION_MODELS_PATH } from '#shared/face'
import { type Downloads, forPages } from '../downloads/index.ts'
import { jsonReply, type Router } from '../http/index.ts'

/** The package that finds faces brings its models. */
const folderOf = (): string =>
  join(dirname(createRequire(import.meta.url).resolve('@vladmandic/human')), '../models')

/** Those that the application asks for, each with its description. */
const isOffered = (name: string): boolean => /^(?:blazeface|facemesh)\.(?:json|bin)$/.test(name)

export const addVisionModels = (router: Router, downloads: Downloads): void =>
  router.add({ method: 'GET', path: `${VISION_MODELS_PATH}/:name` }, async ({ params, request }) => {
    const { name = '' } = params
    if (!isOffered(name)) return jsonReply(404, ['There is no such model.'])
    const reply = await downloads.reply(request, join(folderOf(), name))
    return { ...reply, headers: { ...reply.headers, ...forPages } }
  })
