import { DEFAULT_SAMPLE_RATE, resampleAudio } from '#shared/audio'

/** Decodes a recording of any kind that the browser knows; of several channels it takes the first. */
export const convertAudioBufferToFloat32Array = async (bytes: ArrayBuffer): Promise<Float32Array> => {
  const context = new AudioContext()
  try {
    const audio = await context.decodeAudioData(bytes)
    return resampleAudio(audio.getChannelData(0), audio.sampleRate, DEFAULT_SAMPLE_RATE)
  } finally {
    await context.close()
  }
}

const fetchBytes = async (address: string): Promise<ArrayBuffer> => {
  const response = await fetch(address)
  if (response.ok) return response.arrayBuffer()
  const what = address.startsWith('blob:') ? 'blob' : 'audio from URL'
  throw new Error(`Failed to fetch ${what}: ${response.statusText}`)
}

/** The samples of a file, or of what can be had at an address, for a recogniser. */
export const processAudioSource = async (source: File | string): Promise<Float32Array> => {
  if (source instanceof File) return convertAudioBufferToFloat32Array(await source.arrayBuffer())
  if (typeof source === 'string') return convertAudioBufferToFloat32Array(await fetchBytes(source))
  throw new Error('Invalid audio source. Must be File or string URL.')
}
