import { initializeQueue, withTimeout } from '#shared/lib'
import type { Detection, DetectorAnswer, DetectorRequest } from './protocol.ts'

/** Some people's connections are slow, and a graphics card takes a while before its first picture. */
const ANSWER_LIMIT_MS = 60_000

/** Finds faces, in a worker of its own: the window stays as quick as it was. */
export class FaceDetector {
  readonly #modelUrl: string
  readonly #requests = initializeQueue()
  #worker: Worker | null = null
  #loaded: Promise<DetectorAnswer> | null = null

  constructor(modelUrl: string) {
    this.#modelUrl = modelUrl
  }

  /** Settles when it is ready to look. */
  async load(): Promise<void> {
    this.#loaded ??= this.#ask({ type: 'load', modelUrl: this.#modelUrl })
    await this.#loaded
  }

  /** After a failure the next call starts anew: a computer that was asleep has forgotten its graphics. */
  async detect(video: HTMLVideoElement): Promise<Detection> {
    await this.load()
    const picture = await createImageBitmap(video)
    const answer = await this.#ask({ type: 'detect', picture }, [picture])
    return answer.type === 'detected' ? answer : { faces: [], tensorCount: 0 }
  }

  now(): number {
    return performance.now()
  }

  terminate(): void {
    this.#worker?.terminate()
    this.#worker = null
    this.#loaded = null
  }

  #ask(request: DetectorRequest, transfer: Transferable[] = []): Promise<DetectorAnswer> {
    return this.#requests.run(async () => {
      this.#worker ??= new Worker(new URL('./face-worker.ts', import.meta.url), { type: 'module' })
      const worker = this.#worker
      const answered = new Promise<DetectorAnswer>((resolve, reject) => {
        worker.onmessage = ({ data }: MessageEvent<DetectorAnswer>) =>
          data.type === 'failed' ? reject(new Error(data.reason)) : resolve(data)
        worker.onerror = ({ message }) => reject(new Error(message))
      })
      worker.postMessage(request, transfer)
      try {
        return await withTimeout(answered, ANSWER_LIMIT_MS)
      } catch (error) {
        this.terminate()
        throw error
      }
    })
  }
}
