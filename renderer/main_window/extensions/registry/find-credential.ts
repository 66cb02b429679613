import type { McpServer } from '#shared/extensions'

const SHOWN_OF_KEY = 4
const secretName = /(?:^|[-_])(?:api-?key|key|token|secret|password|passwd|pass|pwd|credentials?|bearer)$/i
const header = /^(?:[\w-]*(?:authorization|key|token|secret)|cookie)\s*:\s*\S/i
/** Somebody else fills it in: "$KEY", "%KEY%", "<your key>". */
const isPlaceholder = (value: string): boolean => /^(?:\$|%.*%$|<.*>$|\{.*\}$)/.test(value)

/** Also "apiKey" and "API_KEY" have the name of a secret. */
const namesSecret = (name: string): boolean =>
  secretName.test(name.replace(/^-+/, '').replace(/([a-z\d])([A-Z])/g, '$1-$2'))

const isSecret = (name: string, value: string | undefined): boolean =>
  Boolean(value) && namesSecret(name) && !isPlaceholder(value ?? '')

/** Nobody calls anything like that: letters and digits without an order, as in a key. */
const isRandom = (text: string): boolean => /^[\w-]{20,}$/.test(text) && /\d[a-z]+\d/i.test(text)

/** Gives the part of an address that lets somebody in. */
const credentialIn = (address: string): string | undefined => {
  if (!/^[\w+.-]+:\/\//.test(address) || !URL.canParse(address)) return undefined
  const { host, password, pathname, searchParams } = new URL(address)
  // Some services give each person an address of their own, which needs no other key.
  if (password || pathname.split('/').some(isRandom)) return host
  return [...searchParams].find(([name, value]) => isSecret(name, value) || isRandom(value))?.[0]
}

/**
 * Finds a key or password that would go to everybody with the connector's command or address, and gives the name of
 * its place.
 */
export const findCredential = (server: McpServer): string | undefined => {
  const { transport, command = '', args = [], url = '' } = server
  if (transport !== 'stdio') return credentialIn(url)
  const words = [...command.split(/\s+/), ...args]
  for (const [index, arg] of words.entries()) {
    const [, name = arg, value] = /^([^=\s]+)=(.+)$/s.exec(arg) ?? []
    const next = words[index + 1]
    if (isSecret(name, value)) return name
    if (arg.startsWith('-') && value === undefined && !next?.startsWith('-') && isSecret(name, next))
      return name
    if (header.test(arg)) return arg.slice(0, arg.indexOf(':'))
    if (isRandom(value ?? arg)) return value ? name : `${arg.slice(0, SHOWN_OF_KEY)}…`
    const inAddress = credentialIn(value ?? arg)
    if (inAddress) return inAddress
  }
  return undefined
}
