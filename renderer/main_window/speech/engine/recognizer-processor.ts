/** Runs where the browser handles sound, and hands every bit of it to the recogniser. */

interface ProcessorScope {
  readonly sampleRate: number
  readonly AudioWorkletProcessor: new () => { readonly port: MessagePort }
  registerProcessor(name: string, processor: new () => object): void
}
const scope = globalThis as unknown as ProcessorScope

/** Recognisers reckon with loudness up to this number, the browser with loudness up to 1. */
const LOUDEST = 32_768

class RecognizerAudioProcessor extends scope.AudioWorkletProcessor {
  #recogniser: MessagePort | undefined

  constructor() {
    super()
    this.port.onmessage = ({ ports }) => {
      this.#recogniser = ports[0]
    }
  }

  process([input]: Float32Array[][]): boolean {
    const samples = input?.[0]
    if (samples) {
      const data = samples.map((sample) => sample * LOUDEST)
      this.#recogniser?.postMessage({ data, sampleRate: scope.sampleRate }, [data.buffer])
    }
    return true
  }
}

scope.registerProcessor('recognizer-processor', RecognizerAudioProcessor)
