import { randomBytes } from 'node:crypto'
import { mapValues } from 'es-toolkit'
import { getDesktopEnvironmentIdentity, LIB_VERSION } from '#shared/build'
import { withoutSecrets } from './without-secrets.ts'

/** A service that gathers what fails, in the way of Sentry, whose form others take as well. */
export interface CrashService {
  /** Takes problems that we describe. */
  readonly problemsUrl: string
  /** Takes the memory of a process that has crashed. */
  readonly crashesUrl: string
  /** Says whose problems these are, and opens nothing. */
  readonly publicKey: string
}

/** What an address such as "https://KEY@host/42" leads to: it names the project and its public key. */
export const crashServiceAt = (address: string): CrashService | null => {
  const { protocol, host, username: publicKey, pathname } = new URL(address)
  const [, folder = '', project] = /^(.*)\/(\d+)\/?$/.exec(pathname) ?? []
  if (!project || !/^[\da-f]{32}$/i.test(publicKey)) return null
  const base = `${protocol}//${host}${folder}/api/${project}`
  return {
    problemsUrl: `${base}/envelope/`,
    crashesUrl: `${base}/minidump/?sentry_key=${publicKey}`,
    publicKey,
  }
}

interface Frame {
  readonly function?: string
  readonly filename: string
  readonly lineno: number
  readonly colno: number
  readonly in_app: boolean
}

/** Where a file lies in the application, wherever that is installed. */
const relativeName = (file: string): string =>
  file.replaceAll('\\', '/').replace(/^.*?\/(?=(?:dist|node_modules)\/)/, 'app:///')

/** The service wants the outermost call first. */
const framesOf = (stack: string): readonly Frame[] =>
  stack
    .split('\n')
    .flatMap((line) => {
      const [, name, file, lineno, colno] = /^\s*at (?:(.+) \()?(.+?):(\d+):(\d+)\)?$/.exec(line) ?? []
      if (!file) return []
      const filename = relativeName(file)
      return {
        ...(name && { function: name }),
        filename,
        lineno: Number(lineno),
        colno: Number(colno),
        in_app: filename.startsWith('app:///dist/'),
      }
    })
    .reverse()

const exceptionOf = (error: unknown) => {
  if (!(error instanceof Error)) return { type: typeof error, value: withoutSecrets(String(error)) }
  const frames = framesOf(error.stack ?? '')
  return {
    type: error.name,
    value: withoutSecrets(error.message),
    ...(frames.length > 0 && { stacktrace: { frames } }),
  }
}

export interface Report {
  readonly id?: string
  readonly message: string
  readonly level: 'warning' | 'error'
  readonly error?: unknown
  readonly extra?: Readonly<Record<string, string | number | boolean | null>>
}

/** The request that tells the service of a problem. */
export const requestFor = ({ publicKey }: CrashService, { id, message, level, error, extra }: Report) => {
  const event = {
    event_id: randomBytes(16).toString('hex'),
    timestamp: new Date().toISOString(),
    platform: 'node',
    level,
    release: `norvanta@${LIB_VERSION}`,
    environment: getDesktopEnvironmentIdentity().environment,
    tags: { system: process.platform, processor: process.arch },
    logentry: { formatted: withoutSecrets(message) },
    // Otherwise what differs in the words would count as another problem each time.
    ...(id && { fingerprint: [id] }),
    ...(error !== undefined && { exception: { values: [exceptionOf(error)] } }),
    ...(extra && {
      extra: mapValues(extra, (value) => (typeof value === 'string' ? withoutSecrets(value) : value)),
    }),
  }
  const lines = [{ event_id: event.event_id, sent_at: event.timestamp }, { type: 'event' }, event]
  return {
    method: 'POST',
    headers: {
      'content-type': 'application/x-sentry-envelope',
      'x-sentry-auth': `Sentry sentry_version=7, sentry_client=norvanta/${LIB_VERSION}, sentry_key=${publicKey}`,
    },
    body: lines.map((line) => JSON.stringify(line)).join('\n'),
  }
}
