const SAMPLES = 1024
const LOOK_MS = 200
const LEAST_LEVEL = 0.012
/** How much louder than the room somebody speaks. */
const ABOVE_NOISE = 4

/** Hears whether somebody speaks, above whatever noise there is. The result ends it. */
export const monitorSpeech = (stream: MediaStream, onSpeech: () => void): (() => void) => {
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  analyser.fftSize = SAMPLES
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Float32Array(SAMPLES)
  let noise = 1
  const timer = setInterval(() => {
    analyser.getFloatTimeDomainData(samples)
    const level = Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / SAMPLES)
    // It follows quiet down at once, and rises slowly.
    noise = Math.min(level, noise * 1.02 + 0.0002)
    if (level > Math.max(LEAST_LEVEL, ABOVE_NOISE * noise)) onSpeech()
  }, LOOK_MS)
  return () => {
    clearInterval(timer)
    void context.close()
  }
}
