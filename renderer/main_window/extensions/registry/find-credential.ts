import type { McpServer } from '#shared/extensions'

const secretName = /(?:^|[-_])(?:api-?key|key|token|secret|password|passwd|pass|pwd|credentials?|bearer)$/i
const header = /^(?:[\w-]*(?:authorization|key|token|secret)|cookie)\s*:\s*\S/i
/** Somebody else fills it in: "$KEY", "%KEY%", "<your key>". */
const isPlaceholder = (value: string): boolean => /^(?:\$|%.*%$|<.*>$|\{.*\}$)/.test(value)

/** Also "apiKey" and "API_KEY" have the name of a secret. */
const namesSecret = (name: string): boolean =>
  secretName.test(name.replace(/^-+/, '').replace(/([a-z\d])([A-Z])/g, '$1-$2'))

const isSecret = (name: string, value: string | undefined): boolean =>
  Boolean(value) && namesSecret(name) && !isPlaceholder(value ?? '')

/** Gives the part of an address that lets somebody in. */
const credentialIn = (address: string): string | undefined => {
  if (!/^[\w+.-]+:\/\//.test(address) || !URL.canParse(address)) return undefined
  const { host, password, searchParams } = new URL(address)
  if (password) return host
  return [...searchParams].find(([name, value]) => isSecret(name, value))?.[0]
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
    const inAddress = credentialIn(value ?? arg)
    if (inAddress) return inAddress
  }
  return undefined
}
