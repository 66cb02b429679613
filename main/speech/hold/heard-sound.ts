const SAMPLES_PER_SECOND = 16_000

/** How much sound came from the microphone, and how loud it was. */
export class HeardSound {
  #speechSamples = 0
  #audioPeak = 0
  #audioSumSquares = 0

  get seconds(): number {
    return this.#speechSamples / SAMPLES_PER_SECOND
  }

  add(samples: Float32Array): void {
    this.#speechSamples += samples.length
    for (const sample of samples) {
      this.#audioSumSquares += sample * sample
      this.#audioPeak = Math.max(this.#audioPeak, Math.abs(sample))
    }
  }

  /** Tells a silent microphone from a person who said nothing. */
  describe(): string {
    const loudness = Math.sqrt(this.#audioSumSquares / Math.max(this.#speechSamples, 1))
    return `audio peak=${this.#audioPeak.toFixed(4)} rms=${loudness.toFixed(5)}`
  }
}
