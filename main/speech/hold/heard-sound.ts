const SAMPLES_PER_SECOND = 16_000

/** How much sound came from the microphone, and how loud it was. */
export class HeardSound {
  #count = 0
  #peak = 0
  #squares = 0

  get seconds(): number {
    return this.#count / SAMPLES_PER_SECOND
  }

  add(samples: Float32Array): void {
    this.#count += samples.length
    for (const sample of samples) {
      this.#squares += sample * sample
      this.#peak = Math.max(this.#peak, Math.abs(sample))
    }
  }

  /** Tells a silent microphone from a person who said nothing. */
  describe(): string {
    const loudness = Math.sqrt(this.#squares / Math.max(this.#count, 1))
    return `audio peak=${this.#peak.toFixed(4)} rms=${loudness.toFixed(5)}`
  }
}
