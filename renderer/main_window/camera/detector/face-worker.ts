import { Human } from '@vladmandic/human'
import { HUMAN_CONFIG_MODEL } from './config-model.ts'
import type { DetectorAnswer, DetectorRequest } from './protocol.ts'

let human: Human | undefined

/** Names of programs that imitate a graphics card. They are far slower than the processor by itself. */
const imitations = /swiftshader|llvmpipe|basic render|software/i

const hasGraphicsCard = (): boolean => {
  const graphics = new OffscreenCanvas(1, 1).getContext('webgl2', { failIfMajorPerformanceCaveat: true })
  const names = graphics?.getExtension('WEBGL_debug_renderer_info')
  return graphics !== null && !imitations.test(graphics.getParameter(names?.UNMASKED_RENDERER_WEBGL ?? 0))
}

const load = async (modelUrl: string): Promise<DetectorAnswer> => {
  human = new Human({
    ...HUMAN_CONFIG_MODEL,
    modelBasePath: `${modelUrl}/`,
    backend: hasGraphicsCard() ? 'humangl' : 'wasm',
    // The program for the processor lies beside this one.
    wasmPath: new URL('.', location.href).href,
  })
  await human.load()
  const { modelStats } = human.models.stats()
  if (modelStats.every(({ loaded }) => loaded)) return { type: 'loaded' }
  // They are kept once they were fetched. A damaged copy would be in the way for ever.
  indexedDB.deleteDatabase('tensorflowjs')
  return { type: 'failed', reason: 'The models that find faces could not be loaded' }
}

const detect = async (picture: ImageBitmap): Promise<DetectorAnswer> => {
  if (!human) return { type: 'failed', reason: 'No models were loaded' }
  try {
    const { face, error } = await human.detect(picture)
    if (error) return { type: 'failed', reason: error }
    return { type: 'detected', faces: face, tensorCount: human.tf.memory().numTensors }
  } finally {
    picture.close()
  }
}

addEventListener('message', async ({ data: request }: MessageEvent<DetectorRequest>) => {
  const answer = request.type === 'load' ? load(request.modelUrl) : detect(request.picture)
  postMessage(await answer.catch((error): DetectorAnswer => ({ type: 'failed', reason: String(error) })))
})
