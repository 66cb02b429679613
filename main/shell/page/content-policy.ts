import { type PublicConfig, videoHosts } from '#shared/config'

const written = (rules: Readonly<Record<string, readonly string[]>>): string =>
  Object.entries(rules)
    .map(([name, sources]) => [name, ...sources].join(' '))
    .join('; ')

/**
 * What our page may load. Scripts only ever come with the application; pictures and data may come from
 * any secure address, since models, profile pictures and uploads live on hosts that the cloud chooses.
 * The configured hosts are named because the cloud on this computer is reached without encryption.
 */
export const contentPolicy = ({
  apiUrl,
  analyticsUrl,
}: Pick<PublicConfig, 'apiUrl' | 'analyticsUrl'>): string => {
  const services = [...new Set([apiUrl, analyticsUrl].map((url) => new URL(url).origin))]
  const rules = {
    'default-src': ["'none'"],
    'script-src': ["'self'"],
    'style-src': ["'self'", "'unsafe-inline'"],
    'font-src': ["'self'"],
    'img-src': ["'self'", 'data:', 'blob:', 'https:', ...services],
    'media-src': ["'self'", 'data:', 'blob:', 'https:', ...services],
    'connect-src': ["'self'", 'blob:', 'https:', ...services],
    'frame-src': Object.values(videoHosts).map((host) => `https://${host}`),
    'worker-src': ["'self'"],
    'base-uri': ["'none'"],
    'form-action': ["'none'"],
    'frame-ancestors': ["'none'"],
  }
  return written(rules)
}

/**
 * What the programs below "engines/" may do, which recognise speech and find faces in workers of their own.
 * They make code while they run, which our page itself never may.
 */
export const enginePolicy = ({ apiUrl }: Pick<PublicConfig, 'apiUrl'>): string =>
  written({
    'default-src': ["'none'"],
    'script-src': ["'self'", "'unsafe-eval'"],
    'connect-src': ["'self'", 'https:', new URL(apiUrl).origin],
  })
