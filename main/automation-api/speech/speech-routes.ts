import { isRecord, messageOf } from '#shared/lib'
import { getLanguageOnly } from '#shared/localization'
import {
  AutomateHttpError,
  type Exchange,
  json,
  type RouteHandler,
  readJsonBody,
  readRawBody,
  SseStream,
} from '../server/index.ts'
import type { AutomateSpeechController, SpeechWish } from './automate-speech-controller.ts'
import { type AutomateSpeechHub, SPEECH_EVENT_TYPES, type SpeechEventType } from './automate-speech-hub.ts'
import { decodeWavForWhisper, WavDecodeError, WHISPER_RATE } from './decode-wav.ts'

const MODES = ['commands', 'dictation'] as const
const ACTIONS = ['normal', 'suppress'] as const
const WAV_TYPES = ['audio/wav', 'audio/x-wav', 'audio/wave', 'audio/vnd.wave']
const MAX_TRANSCRIBE_BODY_BYTES = 50 * 1024 * 1024

const asOneOf = <Choice extends string>(value: unknown, name: string, choices: readonly Choice[]): Choice => {
  const found = choices.find((choice) => choice === value)
  if (found === undefined) throw new Error(`\`${name}\` must be one of: ${choices.join(', ')}`)
  return found
}

const wishOf = (mode: unknown, actions: unknown): SpeechWish => ({
  mode: asOneOf(mode ?? 'commands', 'mode', MODES),
  actions: asOneOf(actions ?? 'normal', 'actions', ACTIONS),
})

const readObject = async ({ request }: Exchange) => {
  const body = await readJsonBody(request)
  if (!isRecord(body)) throw new Error('Request body must be a JSON object')
  return body
}

const deviceIdOf = (body: Readonly<Record<string, unknown>>): string | null => {
  const { deviceId } = body
  if (deviceId !== null && typeof deviceId !== 'string')
    throw new Error('`deviceId` must be a device id string, or null for the default')
  return deviceId?.trim() || null
}

const typesOf = (written: string | null): readonly SpeechEventType[] => {
  const names = written?.split(',').flatMap((name) => name.trim() || []) ?? []
  return names.length > 0
    ? names.map((name) => asOneOf(name, 'types', SPEECH_EVENT_TYPES))
    : SPEECH_EVENT_TYPES
}

const decode = (file: Buffer) => {
  try {
    return decodeWavForWhisper(file)
  } catch (error) {
    if (error instanceof WavDecodeError && error.unsupported)
      throw new AutomateHttpError(415, error.message, 'unsupported_media_type')
    throw error
  }
}

/** Lets other programs hear what the person says, and have recordings written down. */
export const createSpeechRoutes = (
  hub: AutomateSpeechHub,
  controller: AutomateSpeechController,
): RouteHandler => {
  /** Streams for which the panel listens. */
  let listening = 0

  const release = (): void => {
    listening--
    if (listening === 0) controller.release()
  }

  const stream = async ({ response, url: { searchParams: query } }: Exchange): Promise<void> => {
    const types = typesOf(query.get('types'))
    const start = query.get('start')
    if (start !== null) {
      const wish = wishOf(asOneOf(start, 'start', MODES), query.get('actions'))
      // A program that leaves at once mustn't leave the microphone on.
      listening++
      response.on('close', release)
      await controller.start(wish)
    }
    if (response.destroyed) return
    const events = new SseStream(response)
    const send = (event: ReturnType<typeof hub.statusEvent>) => events.send(event, event.type)
    send(hub.statusEvent())
    const end = hub.observe((event) => {
      if (types.includes(event.type)) send(event)
    })
    response.on('close', end)
  }

  const transcribe = async ({ request, url }: Exchange) => {
    const [type = ''] = (request.headers['content-type'] ?? '').split(';')
    if (!WAV_TYPES.includes(type.trim().toLowerCase()))
      throw new AutomateHttpError(
        415,
        'Send the audio as a WAV file (content-type: audio/wav)',
        'unsupported_media_type',
      )
    const { audio, durationMs } = decode(await readRawBody(request, MAX_TRANSCRIBE_BODY_BYTES))
    const { voiceLocale } = controller.getStatus()
    const language = url.searchParams.get('language')?.trim() || getLanguageOnly(voiceLocale ?? 'en')
    if (audio.length === 0) return { text: '', segments: [], durationMs, language }
    try {
      const { segments } = await controller.transcribe(audio, WHISPER_RATE, { language })
      const pieces = segments.map(({ start, end, text }) => ({ start, end, text: text.trim() }))
      return { text: pieces.map(({ text }) => text).join(' '), segments: pieces, durationMs, language }
    } catch (error) {
      throw new AutomateHttpError(503, `Transcription failed: ${messageOf(error)}`, 'server_error')
    }
  }

  const answers: Readonly<
    Record<string, readonly [method: string, (exchange: Exchange) => Promise<unknown>]>
  > = {
    '/v1/speech/status': ['GET', async () => controller.getStatus()],
    '/v1/speech/start': [
      'POST',
      async (exchange) => {
        const { mode, actions } = await readObject(exchange)
        return controller.start(wishOf(mode, actions))
      },
    ],
    '/v1/speech/stop': ['POST', () => controller.stop()],
    '/v1/speech/stream': ['GET', stream],
    '/v1/speech/transcribe': ['POST', transcribe],
    '/v1/audio/inputs': ['GET', async () => ({ object: 'list', data: await controller.listAudioInputs() })],
    '/v1/audio/input': [
      'PUT',
      async (exchange) => controller.selectAudioInput(deviceIdOf(await readObject(exchange))),
    ],
  }

  return async (exchange) => {
    const { request, response, url } = exchange
    const path = url.pathname.replace(/\/+$/, '')
    if (!/^\/v1\/(?:speech|audio)(?:\/|$)/.test(path)) return false
    const [method, answer] = (Object.hasOwn(answers, path) && answers[path]) || []
    if (!method || !answer) throw new AutomateHttpError(404, `No speech or audio route at ${url.pathname}`)
    if (request.method !== method) throw new AutomateHttpError(405, `Use ${method} for this route`)
    const value = await answer(exchange)
    if (value !== undefined) json(response, 200, value)
    return true
  }
}
