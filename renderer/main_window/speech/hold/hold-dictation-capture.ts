import { type Microphone, openMicrophone } from '../engine/listen.ts'
import { useVoiceCommandsStore } from '../voice-commands-store.ts'

export interface HoldDictationEvents {
  /** Loudness from -32768 to 32767. */
  onChunk(samples: Float32Array<ArrayBuffer>): void
  /** The microphone hears the person now. When it is pulled out, the next one takes over. */
  onLive(audio: Pick<Microphone, 'audioContext' | 'mediaStream'>): void
  onFailed(): void
}

/** The microphone of one held dictation. */
export class HoldDictationCapture {
  /** People begin to speak when they press the keys, and not when it has become a dictation. */
  #early: Float32Array<ArrayBuffer>[] = []
  #microphone: Microphone | null = null
  #hasFailed = false
  #isStopped = false
  #events: HoldDictationEvents | null = null

  async start(): Promise<void> {
    try {
      const deviceId = await useVoiceCommandsStore.getState().resolvePreferredInputDeviceId()
      if (this.#isStopped) return
      const microphone = await openMicrophone({
        deviceId,
        onSound: (samples) => this.#hear(samples),
        onLost: () => void this.#replace(),
      })
      if (this.#isStopped) return microphone.close()
      this.#microphone = microphone
      this.#events?.onLive(microphone)
    } catch (error) {
      console.error('[HoldToDictate]: could not open the microphone', error)
      this.#hasFailed = true
      this.#events?.onFailed()
    }
  }

  /** Gives what was heard until now as well. */
  beginSession(events: HoldDictationEvents): void {
    this.#events = events
    for (const samples of this.#early.splice(0)) events.onChunk(samples)
    if (this.#microphone) events.onLive(this.#microphone)
    if (this.#hasFailed) events.onFailed()
  }

  /** The microphone in a line, for the log. */
  diagnostics(): string {
    const [track] = this.#microphone?.mediaStream.getAudioTracks() ?? []
    if (!track) return 'none'
    const { sampleRate = 0 } = track.getSettings()
    return `${track.label}, ${sampleRate} Hz, ${track.muted ? 'muted' : track.readyState}`
  }

  stop(): void {
    this.#isStopped = true
    this.#microphone?.close()
  }

  #hear(samples: Float32Array<ArrayBuffer>): void {
    if (this.#events) this.#events.onChunk(samples)
    else this.#early.push(samples)
  }

  async #replace(): Promise<void> {
    this.#microphone?.close()
    this.#microphone = null
    await this.start()
  }
}
