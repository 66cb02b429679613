import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { VoiceLocale } from '#shared/localization'
import { type Downloads, forPages } from '../downloads/index.ts'
import { jsonReply, type Router } from '../http/index.ts'
import { practiceArchive } from './practice-archive.ts'

const PATH = '/voice-models'

/** What recognisers need to understand a language. Putting an archive into the folder publishes it. */
export class VoiceModels {
  readonly #folder: string
  readonly #origin: () => string

  constructor(folder: string, origin: () => string) {
    this.#folder = folder
    this.#origin = origin
  }

  /** The archive of this language's name, such as "de.tar.gz"; without one there is practice for English. */
  fileOf(name: string): string | Buffer | null {
    const file = join(this.#folder, name)
    if (/^[\w-]+\.tar\.gz$/.test(name) && existsSync(file)) return file
    return name.startsWith('en-') ? practiceArchive() : null
  }

  addressFor(locale: VoiceLocale): string | null {
    const name = `${locale}.tar.gz`
    return this.fileOf(name) && `${this.#origin()}${PATH}/${name}`
  }
}

export const addVoiceModels = (router: Router, models: VoiceModels, downloads: Downloads): void =>
  router.add({ method: 'GET', path: `${PATH}/:name` }, async ({ params, request }) => {
    const file = models.fileOf(params.name ?? '')
    if (!file) return jsonReply(404, ['There is no such voice model.'])
    const reply =
      typeof file === 'string' ? await downloads.reply(request, file) : { status: 200, body: file }
    return { ...reply, headers: { ...reply.headers, ...forPages } }
  })
