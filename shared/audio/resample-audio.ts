/** Draws straight lines between the samples and reads them off anew, which is good enough for speech. */
export const resampleAudio = (samples: Float32Array, fromRate: number, toRate: number): Float32Array => {
  if (fromRate === toRate) return samples
  const ratio = fromRate / toRate
  return Float32Array.from({ length: Math.round(samples.length / ratio) }, (_, index) => {
    const position = index * ratio
    const before = Math.floor(position)
    const sample = samples[before] ?? samples.at(-1) ?? 0
    const next = samples[before + 1] ?? sample
    return sample + (next - sample) * (position - before)
  })
}
