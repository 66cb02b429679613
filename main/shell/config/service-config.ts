import { readFileSync } from 'node:fs'
import { omit } from 'es-toolkit'
import { createLogger } from '#main/node'
import {
  DEFAULT_LOCAL_CLOUD_URL,
  localCloudConfig,
  type OutsidePage,
  outsidePages,
  outsidePageVariable,
  type ServiceConfig,
} from '#shared/config'
import { isWebAddress } from '#shared/lib'

const logger = createLogger('[Config]:')

const serviceVariables = {
  apiUrl: 'NORVANTA_API_URL',
  analyticsUrl: 'NORVANTA_ANALYTICS_URL',
  hubUrl: 'NORVANTA_HUB_URL',
  updateUrl: 'NORVANTA_UPDATE_URL',
  downloadUrl: 'NORVANTA_DOWNLOAD_URL',
  gamepadDriverDigest: 'NORVANTA_GAMEPAD_DRIVER_SHA256',
  voiceModelUrl: 'NORVANTA_VOICE_MODEL_URL',
  portalUrl: 'NORVANTA_PORTAL_URL',
  stagingPortalUrl: 'NORVANTA_STAGING_PORTAL_URL',
  developmentPortalUrl: 'NORVANTA_DEVELOPMENT_PORTAL_URL',
  websiteUrl: 'NORVANTA_WEBSITE_URL',
  searchUrl: 'NORVANTA_SEARCH_URL',
  clientId: 'NORVANTA_CLIENT_ID',
  clientSecret: 'NORVANTA_CLIENT_SECRET',
  webDevClientId: 'NORVANTA_WEB_DEV_CLIENT_ID',
  webBetaClientId: 'NORVANTA_WEB_BETA_CLIENT_ID',
  webClientSecret: 'NORVANTA_WEB_CLIENT_SECRET',
  adminClientId: 'NORVANTA_ADMIN_CLIENT_ID',
  adminClientSecret: 'NORVANTA_ADMIN_CLIENT_SECRET',
  crashReportUrl: 'NORVANTA_CRASH_REPORT_URL',
} as const satisfies Partial<Record<keyof ServiceConfig, string>>

type TextKey = keyof typeof serviceVariables | OutsidePage

/** The variable behind each value. */
const variables = {
  ...serviceVariables,
  ...Object.fromEntries(outsidePages.map((page) => [page, outsidePageVariable(page)])),
} as Readonly<Record<TextKey, string>>
type Environment = Partial<Record<string, string>>
type Configured = Partial<Record<TextKey, string>> & { stunServers?: readonly string[] }

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''

/** Keeps what is usable and says what isn't, by name only: a value may be a secret. */
const readValues = (read: (key: TextKey) => unknown, source: string): Configured => {
  const values: Configured = {}
  for (const key of Object.keys(variables) as TextKey[]) {
    const value = read(key)
    if (value === undefined || value === null || value === '') continue
    if (!isText(value) || (key.endsWith('Url') && !isWebAddress(value)))
      logger.warn(
        `Ignoring ${key} of ${source}: it isn't ${key.endsWith('Url') ? 'a web address' : 'a text'}`,
      )
    else values[key] = key.endsWith('Url') ? value.replace(/\/+$/, '') : value
  }
  return values
}

const fromEnvironment = (environment: Environment): Configured => {
  const stunServers = environment.NORVANTA_STUN_SERVERS?.split(',').flatMap((text) => text.trim() || [])
  return {
    ...readValues((key) => environment[variables[key]], 'the environment'),
    ...(stunServers && { stunServers }),
  }
}

const fromFile = (file: string): Configured => {
  try {
    const content: unknown = JSON.parse(readFileSync(file, 'utf8'))
    if (typeof content !== 'object' || content === null) throw new Error('It holds no record')
    const record = content as Record<string, unknown>
    const stunServers = Array.isArray(record.stunServers) ? record.stunServers.filter(isText) : undefined
    return { ...readValues((key) => record[key], file), ...(stunServers && { stunServers }) }
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT')
      logger.warn(`Ignoring ${file}: it can't be read`, (error as Error).name)
    return {}
  }
}

/** Tells devices in different networks how they can reach each other; on one computer nobody needs it. */
const PUBLIC_STUN_SERVER = 'stun:stun.cloudflare.com:3478'

/** The engine that the address bar promises. */
const PUBLIC_SEARCH_URL = 'https://www.google.com'

/** A cloud that somebody configured. Services that aren't named are taken to be at the API's own address. */
const configuredCloud = (apiUrl: string): ServiceConfig => ({
  ...omit(localCloudConfig(apiUrl), outsidePages),
  // The local cloud's own identity must never be shown to another one.
  clientId: '',
  clientSecret: '',
  searchUrl: PUBLIC_SEARCH_URL,
  stunServers: [PUBLIC_STUN_SERVER],
})

/**
 * Where the services are: the environment decides, then the files, the first of them before the others.
 * Without any of these it is the cloud on this computer, whose address `npm start` hands over as
 * NORVANTA_LOCAL_CLOUD_URL.
 */
export const readServiceConfig = (environment: Environment, ...files: string[]): ServiceConfig => {
  const configured: Configured = Object.assign(
    {},
    ...files.map(fromFile).reverse(),
    fromEnvironment(environment),
  )
  const base = configured.apiUrl
    ? configuredCloud(configured.apiUrl)
    : localCloudConfig(environment.NORVANTA_LOCAL_CLOUD_URL || DEFAULT_LOCAL_CLOUD_URL)
  const config = { ...base, ...configured }
  if (!config.clientId || !config.clientSecret)
    logger.error(`${config.apiUrl} needs a client id and a client secret: nobody can sign in without them`)
  return config
}
