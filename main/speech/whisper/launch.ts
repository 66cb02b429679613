import { getRequiredMacOSVersion } from '#main/model-runtime/builds'
import {
  findFreePort,
  type ServerEnd,
  ServerProcess,
  type SpawnServer,
  waitForHealth,
} from '#main/model-runtime/process'
import { createLogger } from '#main/node'
import {
  describeServerError,
  encodeWav,
  postInference,
  type WhisperEndpoint,
} from '#main/whisperWorker/server'
import { DEFAULT_SAMPLE_RATE } from '#shared/audio'
import type { Clock } from '#shared/lib'
import {
  WHISPER_DECODE,
  WHISPER_FLASH_ATTENTION,
  WHISPER_READY_TIMEOUT_MS,
  WHISPER_VAD_ENABLED,
  WHISPER_VAD_THRESHOLD,
} from '#shared/speech'
import { UnsupportedWhisperOSVersionError } from './errors.ts'
import type { WhisperLaunchCandidate, WhisperServerConfig } from './records.ts'

const logger = createLogger('[WhisperServerManager]')

const TOLD_LINES = 12
const PROBE_SECONDS = 0.5
const PROBE_TIMEOUT_MS = 60_000

/** One build to be started. */
export interface WhisperLaunchPlan {
  readonly config: WhisperServerConfig
  readonly candidate: WhisperLaunchCandidate
  /** The build is to run without a graphics card. */
  readonly isOnCpu: boolean
  /** There is no other build to try, so it must do as it is. */
  readonly isLast: boolean
}

export interface WhisperLaunchTools {
  readonly spawn: SpawnServer
  readonly clock: Clock
  readonly platform: NodeJS.Platform
  readonly env: Readonly<Partial<Record<string, string>>>
  /** The process may be ended from now on. */
  readonly onSpawn: (process: ServerProcess) => void
}

/** A server that answers. */
export interface LaunchedServer {
  readonly plan: WhisperLaunchPlan
  readonly process: ServerProcess
  readonly endpoint: WhisperEndpoint
  /** The arguments with which the server was started. */
  readonly args: readonly string[]
}

/** Builds the arguments with which the server is started. */
export const buildArgs = (
  { modelPath, threads, language, vadModelPath }: WhisperServerConfig,
  { host, port }: WhisperEndpoint,
  isOnCpu: boolean,
): string[] => {
  const { beamSize, bestOf, noSpeechThreshold, noTimestamps, suppressNonSpeechTokens } = WHISPER_DECODE
  const args: (string | number)[] = [
    ...['-m', modelPath],
    ...['--host', host],
    ...['--port', port],
    ...['-t', threads],
    ...['-l', language],
    ...['-bs', beamSize],
    ...['-bo', bestOf],
    ...['-nth', noSpeechThreshold],
    ...(noTimestamps ? ['-nt'] : []),
    ...(suppressNonSpeechTokens ? ['-sns'] : []),
    ...(WHISPER_FLASH_ATTENTION ? ['-fa'] : []),
    ...(WHISPER_VAD_ENABLED && vadModelPath !== null
      ? ['--vad', '-vm', vadModelPath, '-vt', WHISPER_VAD_THRESHOLD]
      : []),
    ...(isOnCpu ? ['-ng'] : []),
  ]
  return args.map(String)
}

/** A line with the times of what was said: it belongs into no crash report. */
const isTranscript = (line: string): boolean => line.includes(' --> ')

const earlyEnd = ({ code, error }: ServerEnd, lines: readonly string[], platform: NodeJS.Platform): Error => {
  if (error) return new Error(`Failed to start whisper-server: ${error.message}`)
  const last = lines.slice(-TOLD_LINES)
  const required = platform === 'darwin' ? getRequiredMacOSVersion(last.join('\n')) : null
  if (required) return new UnsupportedWhisperOSVersionError(required)
  const how = `whisper-server exited (code ${code}) before becoming ready.`
  return new Error([how, ...(last.length > 0 ? ['', 'Last log lines:', ...last] : [])].join('\n'))
}

/** Has the server listen to a moment of silence: a bad driver loads a model and then can't work with it. */
const probeInference = async (endpoint: WhisperEndpoint): Promise<void> => {
  const silence = encodeWav(new Float32Array(PROBE_SECONDS * DEFAULT_SAMPLE_RATE))
  const fields = { response_format: 'json', temperature: '0', vad: 'false' }
  const limit = AbortSignal.timeout(PROBE_TIMEOUT_MS)
  const response = await postInference(endpoint, silence, 'probe.wav', fields, limit)
  if (!response.ok) throw new Error(`inference probe HTTP ${response.status}`)
  const { error } = (await response.json().catch(() => ({}))) as { readonly error?: unknown }
  if (error !== undefined) throw new Error(`inference probe error: ${describeServerError(error)}`)
}

/** Starts one build and resolves when it answers. A failure leaves no process behind. */
export const launchWhisperServer = async (
  plan: WhisperLaunchPlan,
  tools: WhisperLaunchTools,
): Promise<LaunchedServer> => {
  const { config, candidate, isOnCpu, isLast } = plan
  const { clock, platform } = tools
  const { host = '127.0.0.1', readyTimeoutMs = WHISPER_READY_TIMEOUT_MS } = config
  const endpoint = { host, port: await findFreePort() }
  const args = buildArgs(config, endpoint, isOnCpu)
  let isStarting = true
  const process = start(plan, args, tools, (source, chunk) => {
    // Later it may write what people say.
    if (config.verbose && isStarting) logger.log(`[whisper-server:${source}] ${chunk.trim()}`)
  })
  const early = process.ended.then((end) => {
    throw earlyEnd(end, process.lines, platform)
  })
  const getReady = async (): Promise<void> => {
    const url = `http://${host}:${endpoint.port}`
    if (!(await waitForHealth(url, clock, readyTimeoutMs, () => !process.isAlive)))
      throw new Error('Timed out waiting for whisper-server /health')
    if (isLast) return
    await probeInference(endpoint).catch((error: Error) => {
      logger.warn(
        `${candidate.flavorId} loaded but failed an inference probe (${error.message}) — falling back to the next tier`,
      )
      throw error
    })
  }
  try {
    await Promise.race([getReady(), early])
    isStarting = false
    return { plan, process, endpoint, args }
  } catch (error) {
    await process.kill()
    throw error
  } finally {
    // Whoever has the server watches its end from now on.
    early.catch(() => undefined)
  }
}

const start = (
  { candidate, isOnCpu }: WhisperLaunchPlan,
  args: readonly string[],
  { spawn, clock, env, onSpawn }: WhisperLaunchTools,
  tell: (source: 'out' | 'err', chunk: string) => void,
): ServerProcess => {
  const { flavorId, serverBinaryPath } = candidate
  logger.log(`Spawning [${flavorId}${isOnCpu ? ' → cpu' : ''}]: ${serverBinaryPath} ${args.join(' ')}`)
  const child = spawn(serverBinaryPath, args, env)
  child.stdout?.setEncoding('utf8').on('data', (chunk: string) => tell('out', chunk))
  const process = new ServerProcess(child, {
    clock,
    onLog: (chunk) => tell('err', chunk),
    isNoise: isTranscript,
  })
  onSpawn(process)
  return process
}
