import { existsSync, mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { zip } from '#main/downloads/testing'
import { WHISPER_MODELS, WHISPER_MODELS_PATH, type WhisperModelId } from '#shared/speech'
import { practiceModel } from '../../whisper-server/practice-model.ts'
import type { Downloads } from '../downloads/index.ts'
import { jsonReply, type Router } from '../http/index.ts'

const isModelId = (name: string): name is WhisperModelId => Object.hasOwn(WHISPER_MODELS, name)

/** The model's archive: the one that lies in the folder, or one for practice where only that can be loaded. */
const archiveOf = (folder: string, modelId: WhisperModelId): string => {
  const archive = join(folder, `${modelId}.zip`)
  if (existsSync(archive) || process.platform !== 'linux') return archive
  const practice = join(folder, 'practice', `${modelId}.zip`)
  if (!existsSync(practice)) {
    mkdirSync(dirname(practice), { recursive: true })
    const content = practiceModel()
    writeFileSync(practice, zip({ [`${modelId}/${WHISPER_MODELS[modelId].validationFile}`]: { content } }))
  }
  return practice
}

/** What Whisper needs to understand people. Putting an archive into the folder publishes it. */
export const addWhisperModels = (router: Router, downloads: Downloads, folder: string): void =>
  router.add({ method: 'GET', path: `${WHISPER_MODELS_PATH}/:file` }, ({ params, request }) => {
    const modelId = params.file?.replace(/\.zip$/, '') ?? ''
    return isModelId(modelId)
      ? downloads.reply(request, archiveOf(folder, modelId))
      : jsonReply(404, ['There is no such model.'])
  })
