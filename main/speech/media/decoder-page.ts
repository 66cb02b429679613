import { DEFAULT_SAMPLE_RATE } from '#shared/audio'

/** The page's title once it has sent everything. */
export const DECODED = 'decoded'
export const ENVELOPE_FRAME_SECONDS = 0.05
export const MAX_MEDIA_DURATION_SECONDS = 7200
/**
 * Chromium decodes no more than 2 GB of sound: over 90 minutes in stereo, and half an hour of a film with six
 * channels.
 */
const SHORTEST_OVERLONG_SECONDS = 1800
const SLICE_SAMPLES = 1_048_576

/**
 * Only a page can decode sound. This one reads the file from beside its own address, and sends there what it makes
 * of it.
 */
export const decoderPage = `<!doctype html>
<meta charset="utf-8">
<script type="module">
const send = async (action, body) => {
  const answer = await fetch(action, { method: 'POST', body })
  if (!answer.ok) throw new Error('Upload refused (HTTP ' + answer.status + ')')
}

/** The loudness of a channel, frame by frame. */
const envelopeOf = (samples, frame) =>
  Float32Array.from({ length: Math.ceil(samples.length / frame) }, (_, index) => {
    const part = samples.subarray(index * frame, (index + 1) * frame)
    let sum = 0
    for (const sample of part) sum += sample * sample
    return Math.sqrt(sum / part.length)
  })

const read = async () => {
  const file = await fetch('source')
  if (!file.ok) throw new Error('Could not read the file (HTTP ' + file.status + ')')
  return file
}

/** How long the sound of a file plays; 0 without any that can be played. */
const playingSeconds = async () => {
  const player = new Audio(URL.createObjectURL(await (await read()).blob()))
  await new Promise((resolve) => {
    player.onloadedmetadata = player.onerror = resolve
  })
  // What a browser has recorded doesn't say how long it is until somebody goes to its end.
  if (player.duration === Infinity)
    await new Promise((resolve) => {
      player.ondurationchange = player.onerror = resolve
      player.currentTime = Number.MAX_SAFE_INTEGER
    })
  const hasSound = player.readyState > 0 && player.captureStream().getAudioTracks().length > 0
  return hasSound ? player.duration : 0
}

const decode = async () => {
  const context = new OfflineAudioContext(1, 1, ${DEFAULT_SAMPLE_RATE})
  const audio = await context.decodeAudioData(await (await read()).arrayBuffer()).catch(async (error) => {
    const duration = await playingSeconds()
    // The failure is the same for a format that nobody can read and for more sound than fits in one piece.
    throw duration > ${SHORTEST_OVERLONG_SECONDS} ? new Error('TOO_LONG ' + duration) : error
  })
  const { duration, sampleRate, numberOfChannels: channelCount } = audio
  if (duration > ${MAX_MEDIA_DURATION_SECONDS}) throw new Error('TOO_LONG ' + duration)

  const channels = Array.from({ length: channelCount }, (_, channel) => audio.getChannelData(channel))
  if (channelCount > 1)
    for (const channel of [0, 1])
      await send('envelope/' + channel, envelopeOf(channels[channel], Math.round(${ENVELOPE_FRAME_SECONDS} * sampleRate)))

  for (let start = 0; start < audio.length; start += ${SLICE_SAMPLES}) {
    const mixed = channels[0].slice(start, start + ${SLICE_SAMPLES})
    for (let at = 0; at < mixed.length; at++) {
      for (let channel = 1; channel < channelCount; channel++) mixed[at] += channels[channel][start + at]
      mixed[at] /= channelCount
    }
    await send('pcm', mixed)
  }
  await send('meta', JSON.stringify({ sampleRate, channelCount }))
}

decode()
  .catch((error) => send('error', error?.name ? error.name + ': ' + error.message : String(error?.message ?? error)))
  .catch(() => undefined)
  .then(() => {
    document.title = '${DECODED}'
  })
</script>
`
