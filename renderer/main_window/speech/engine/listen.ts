import { DEFAULT_SAMPLE_RATE } from '#shared/audio'
import { withTimeout } from '#shared/lib'
import processorUrl from './recognizer-processor.ts?worker&url'

export interface Microphone {
  readonly audioContext: AudioContext
  readonly mediaStream: MediaStream
  close(): void
}

interface ListenOptions {
  /** The system's own choice without it. */
  readonly deviceId: string | null
  /** Gets every bit of sound, from -32768 to 32767. */
  readonly onSound: (samples: Float32Array<ArrayBuffer>, sampleRate: number) => void
  /** The microphone was pulled out, or taken away. */
  readonly onLost: () => void
}

/** A sound system that is changing now and then never answers, and whoever asks again has a microphone. */
const OPEN_LIMIT_MS = 20_000

/** Opens the microphone. Whatever fails on the way closes it again. */
export const openMicrophone = async ({ deviceId, onSound, onLost }: ListenOptions): Promise<Microphone> => {
  const opening = navigator.mediaDevices.getUserMedia({
    audio: {
      ...(deviceId && { deviceId: { exact: deviceId } }),
      echoCancellation: true,
      noiseSuppression: true,
      channelCount: 1,
      sampleRate: DEFAULT_SAMPLE_RATE,
    },
  })
  // In small pieces sound gets lost whenever the computer is busy, and whole words with it.
  const audioContext = new AudioContext({ sampleRate: DEFAULT_SAMPLE_RATE, latencyHint: 'playback' })
  const { port1, port2 } = new MessageChannel()
  const close = async () => {
    port1.close()
    void audioContext.close()
    const mediaStream = await opening.catch(() => null)
    for (const track of mediaStream?.getTracks() ?? []) track.stop()
  }
  const getReady = async () => {
    // Both take a while, and people speak already.
    const [mediaStream] = await Promise.all([opening, audioContext.audioWorklet.addModule(processorUrl)])
    if (audioContext.state === 'suspended') await audioContext.resume()
    return mediaStream
  }
  try {
    const mediaStream = await withTimeout(getReady(), OPEN_LIMIT_MS)
    const node = new AudioWorkletNode(audioContext, 'recognizer-processor', {
      numberOfInputs: 1,
      numberOfOutputs: 1,
      channelCount: 1,
    })
    node.port.postMessage(null, [port2])
    port1.onmessage = ({ data: { data, sampleRate } }) => onSound(data, sampleRate)
    audioContext.createMediaStreamSource(mediaStream).connect(node).connect(audioContext.destination)
    for (const track of mediaStream.getTracks()) {
      track.addEventListener('ended', onLost)
      // It was pulled out meanwhile, which nobody will tell again.
      if (track.readyState === 'ended') setTimeout(onLost)
    }
    return { audioContext, mediaStream, close: () => void close() }
  } catch (error) {
    void close()
    throw error
  }
}
