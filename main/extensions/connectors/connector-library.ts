import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { createLogger, type UserId, userBucket } from '#main/node'
import {
  compareExtensions,
  DEFAULT_MCP_ACTIVATION,
  findFreeName,
  type McpConnectionResult,
  type McpRemoteMeta,
  type McpSecretKind,
  type McpServer,
  type McpServerCreateInput,
  type McpServerRegistration,
  type McpServerUpdate,
  slugifyMcpName,
  type ValidationResult,
  validateMcpDescription,
  validateMcpName,
  validateTransportConfig,
} from '#shared/extensions'
import { portableFileName } from '#shared/files'
import { given, type SerialQueue } from '#shared/lib'
import { registrySettingsOf, withNewVersion } from './new-version.ts'
import { ownFile } from './own-file.ts'
import { parseConfig, registeredIds, writeConfig } from './registration-file.ts'
import { type ConnectorSecrets, type SecretEntries, secretKey, secretNames } from './secrets.ts'
import { readTokens } from './tokens.ts'

const logger = createLogger('[McpService]:')

const assertValid = (result: ValidationResult): void => {
  if (!result.valid) throw new Error(result.error)
}

const withoutRepeats = (names: readonly string[] | undefined): readonly string[] | undefined => {
  const kept = [...new Set(names?.map((name) => name.trim()).filter((name) => name !== ''))]
  return kept.length > 0 ? kept : undefined
}

const originOf = (address = ''): string => (URL.canParse(address) ? new URL(address).origin : address)

/** The program that a server is, or everybody who gets its secrets. */
export const placesOf = (server: Partial<McpServerRegistration>): string => {
  const { transport, command, args = [], url } = server
  const { oauthDiscoveryUrl, oauthAuthorizationUrl, oauthTokenUrl } = server
  return JSON.stringify(
    transport === 'stdio'
      ? [command, ...args]
      : [url, oauthDiscoveryUrl, oauthAuthorizationUrl, oauthTokenUrl].map(originOf),
  )
}

const listed = (
  { env: _env, registrySettings: _last, ...registration }: McpServerRegistration,
  entries: SecretEntries,
): McpServer => ({
  ...registration,
  hasApiKey: Boolean(entries.apiKey),
  hasOauthClientSecret: Boolean(entries.oauthClientSecret),
  oauthConnected: Boolean(entries.oauthTokens),
  secretHeaderKeys: secretNames(entries, 'header'),
  secretEnvKeys: secretNames(entries, 'env'),
})

/** What all people's libraries share. */
export interface LibraryParts {
  readonly baseDir: string
  readonly secrets: ConnectorSecrets
  /** One thing is done after another, since servers can move from one library to another. */
  readonly queue: SerialQueue
}

/** The servers of one person, as files on the disk, and their secrets beside them. */
export class ConnectorLibrary {
  readonly userId: UserId
  /** Where the servers' files are. */
  readonly folder: string
  readonly #secrets: ConnectorSecrets
  readonly #queue: SerialQueue

  constructor(userId: UserId, { baseDir, secrets, queue }: LibraryParts) {
    this.userId = userId
    this.folder = join(baseDir, userBucket(userId), 'servers')
    this.#secrets = secrets
    this.#queue = queue
  }

  /** Lists the connectors: those that are switched on first, then by their names. */
  list(): Promise<readonly McpServer[]> {
    return this.#queue.run(() => this.#list())
  }

  /** With its secrets; null for one that isn't there any more. */
  read(id: string): Promise<{ registration: McpServerRegistration; secrets: SecretEntries } | null> {
    return this.#queue.run(async () => {
      const registration = await parseConfig(this.#pathOf(id))
      return registration && { registration, secrets: await this.#secrets.read(this.userId, id) }
    })
  }

  /** All keys and tokens of the person's servers. */
  secretTexts(): Promise<readonly string[]> {
    return this.#queue.run(async () => {
      const entries = await this.#secrets.readAll(this.userId, await registeredIds(this.folder))
      return entries.flatMap((stored) => {
        const { oauthTokens: _, ...secrets } = stored
        const { access_token = '', refresh_token = '' } = readTokens(stored) ?? {}
        return [...Object.values(secrets), access_token, refresh_token]
      })
    })
  }

  create(input: McpServerCreateInput): Promise<McpServer> {
    return this.#queue.run(() => this.#create(input, { source: 'user' }))
  }

  update(change: McpServerUpdate): Promise<McpServer> {
    return this.#queue.run(() => this.#update(change))
  }

  /** Adds a server of the registry, or brings the one with the same `remoteId` up to date. */
  importRegistration(input: McpServerCreateInput, meta: McpRemoteMeta): Promise<McpServer> {
    return this.#queue.run(async () => {
      const source = meta.source ?? (meta.organizationId ? 'organization' : 'marketplace')
      const origin = { ...given(meta), source, registrySettings: registrySettingsOf(input) }
      const installed = meta.remoteId
        ? (await this.#list()).find(({ remoteId }) => remoteId === meta.remoteId)
        : undefined
      if (!installed) return this.#create(input, origin)
      await this.#refresh(installed, input)
      // What the person made and published stays theirs, and so does the name that they gave it.
      const isOwn = installed.source === 'user'
      const displayName = installed.displayName && meta.displayName
      return this.#stamp(installed.id, { ...origin, displayName, source: isOwn ? 'user' : source })
    })
  }

  /** Notes to which entry of the registry a server belongs that the person has just shared. */
  setRemoteMeta(id: string, meta: McpRemoteMeta): Promise<McpServer> {
    return this.#queue.run(async () => {
      const isOwn = meta.sharedId === undefined
      const registrySettings = isOwn ? registrySettingsOf(await this.#get(id)) : undefined
      return this.#stamp(id, { ...meta, registrySettings })
    })
  }

  /** Switches servers off, and gives how many were. */
  disable(ids: readonly string[]): Promise<number> {
    return this.#queue.run(async () => {
      const servers = await this.#list()
      const wanted = servers.filter(({ id, enabled }) => enabled && ids.includes(id))
      for (const { id } of wanted) await this.#update({ id, enabled: false })
      return wanted.length
    })
  }

  delete(id: string): Promise<void> {
    return this.#queue.run(async () => {
      await rm(this.#pathOf(id), { force: true })
      await this.#secrets.remove(this.userId, id)
    })
  }

  setSecret(id: string, kind: McpSecretKind, name: string | undefined, value: string): Promise<McpServer> {
    return this.changeSecrets(id, (entries) => ({ ...entries, [secretKey(kind, name)]: value }))
  }

  clearSecret(id: string, kind: McpSecretKind, name?: string): Promise<McpServer> {
    return this.changeSecrets(id, ({ [secretKey(kind, name)]: _cleared, ...others }) => others)
  }

  /** Fails for a server that is gone. */
  changeSecrets(
    id: string,
    change: (entries: SecretEntries, server: McpServerRegistration) => SecretEntries,
  ): Promise<McpServer> {
    return this.#queue.run(async () => {
      const registration = await this.#get(id)
      const entries = await this.#secrets.change(this.userId, id, (stored) => change(stored, registration))
      return listed(registration, entries)
    })
  }

  setOauthClientCredentials(
    id: string,
    { clientId, clientSecret }: { readonly clientId?: string; readonly clientSecret?: string },
  ): Promise<McpServer> {
    return this.#queue.run(async () => {
      const stored = await this.#get(id)
      const server = await this.#replace(stored, {
        ...stored,
        ...(clientId && { oauthClientId: clientId }),
      })
      if (!clientSecret) return server
      const secrets = { oauthClientSecret: clientSecret }
      await this.#secrets.change(this.userId, id, (entries) => ({ ...entries, ...secrets }))
      return this.#listedOf(await this.#get(id))
    })
  }

  /** Notes how a connection went. A server that is gone is left alone. */
  persistConnectionResult(id: string, result: McpConnectionResult): Promise<void> {
    return this.#queue.run(async () => {
      const stored = await parseConfig(this.#pathOf(id))
      if (!stored) return
      const { status, tools, error } = result
      const names = new Set(tools.map(({ name }) => name))
      await writeConfig(this.#pathOf(id), {
        ...stored,
        connectionStatus: status,
        lastError: error,
        ...(status === 'ok' && {
          cachedTools: tools,
          lastConnectedAt: Date.now(),
          disabledTools: withoutRepeats(stored.disabledTools?.filter((name) => names.has(name))),
        }),
      })
    })
  }

  #pathOf(id: string): string {
    return ownFile(this.folder, id)
  }

  async #list(): Promise<readonly McpServer[]> {
    const servers = await Promise.all(
      (await registeredIds(this.folder)).map(async (id) => {
        const registration = await parseConfig(this.#pathOf(id))
        return registration && this.#listedOf(registration)
      }),
    )
    return servers.filter((server) => server !== null).sort(compareExtensions)
  }

  async #get(id: string): Promise<McpServerRegistration> {
    const registration = await parseConfig(this.#pathOf(id))
    if (!registration) throw new Error(`MCP server "${id}" not found.`)
    return registration
  }

  async #listedOf(registration: McpServerRegistration): Promise<McpServer> {
    return listed(registration, await this.#secrets.read(this.userId, registration.id))
  }

  async #stamp(
    id: string,
    meta: McpRemoteMeta & Pick<McpServerRegistration, 'registrySettings'>,
  ): Promise<McpServer> {
    return this.#write({ ...(await this.#get(id)), ...given(meta), updatedAt: Date.now() })
  }

  async #write(registration: McpServerRegistration): Promise<McpServer> {
    await writeConfig(this.#pathOf(registration.id), registration)
    return this.#listedOf(registration)
  }

  async #create(
    input: McpServerCreateInput,
    origin: McpRemoteMeta & Pick<McpServerRegistration, 'source' | 'registrySettings'>,
  ): Promise<McpServer> {
    assertValid(validateMcpName(input.name))
    assertValid(validateMcpDescription(input.description))
    assertValid(validateTransportConfig(input))
    const wanted = slugifyMcpName(input.name) || input.name.trim()
    const servers = await this.#list()
    const taken = [...servers.flatMap(({ id, name }) => [id, name]), ...(await registeredIds(this.folder))]
    const id = await findFreeName(wanted, (free) => portableFileName(free) === free && !taken.includes(free))
    const now = Date.now()
    // A former server of this name may have left some, if Norvanta was ended while it was removed.
    await this.#secrets.remove(this.userId, id)
    await this.#keepEnvironment(id, input)
    return this.#write({
      ...given(input),
      env: undefined,
      id,
      name: id,
      description: input.description.trim(),
      transport: input.transport,
      authType: input.authType ?? 'none',
      enabled: true,
      activation: input.activation ?? DEFAULT_MCP_ACTIVATION,
      requireApproval: input.requireApproval ?? true,
      disabledTools: withoutRepeats(input.disabledTools),
      cachedTools: [],
      connectionStatus: 'unknown',
      ...origin,
      createdAt: now,
      updatedAt: now,
    })
  }

  /** Brings a server up to date. It stays as the person uses it, and as they have changed it. */
  async #refresh({ id }: McpServer, input: McpServerCreateInput): Promise<void> {
    const stored = await this.#get(id)
    const settings = registrySettingsOf(input)
    const next = withNewVersion(stored, settings)
    assertValid(validateMcpDescription(next.description))
    assertValid(validateTransportConfig(next))
    if (placesOf(next) === placesOf(stored)) {
      await this.#replace(stored, next)
      return
    }
    logger.warn(`"${id}" leads elsewhere now, so it is switched off and its secrets are forgotten`)
    await this.#secrets.remove(this.userId, id)
    const safe = { enabled: false, requireApproval: true, connectionStatus: 'unknown' } as const
    await this.#replace(stored, { ...next, env: undefined, headers: settings.headers, ...safe })
  }

  /** Writes a changed server. What was signed in with another client, or to another server, is of no use to it. */
  async #replace(stored: McpServerRegistration, next: McpServerRegistration): Promise<McpServer> {
    const { id, oauthClientId } = stored
    const isRotated = oauthClientId && next.oauthClientId && oauthClientId !== next.oauthClientId
    if (isRotated) logger.info(`OAuth client id rotated for "${id}" — cleared tokens to force a re-auth.`)
    if ((isRotated || placesOf(next) !== placesOf(stored)) && (await this.#secrets.has(this.userId, id)))
      await this.#secrets.change(this.userId, id, ({ oauthTokens: _forgotten, ...others }) => others)
    return this.#write({ ...next, updatedAt: Date.now() })
  }

  async #update({ id, ...change }: McpServerUpdate): Promise<McpServer> {
    const stored = await this.#get(id)
    const name = change.name?.trim() ?? stored.name
    if (name !== stored.name) assertValid(validateMcpName(name))
    if (change.description !== undefined) assertValid(validateMcpDescription(change.description))
    const others = name === stored.name ? [] : await this.#list()
    const updated: McpServerRegistration = {
      ...stored,
      ...given(change),
      env: undefined,
      // Tools are found by the names of their servers, so no two share one.
      name: await findFreeName(name, (free) => !others.some((one) => one.id !== id && one.name === free)),
      description: change.description?.trim() ?? stored.description,
      ...(change.oauthClientId !== undefined && { oauthClientId: change.oauthClientId.trim() || undefined }),
      ...(name !== stored.name && { displayName: undefined }),
      ...(change.disabledTools && { disabledTools: withoutRepeats(change.disabledTools) }),
    }
    assertValid(validateTransportConfig(updated))
    await this.#keepEnvironment(id, { env: { ...stored.env, ...change.env } })
    return this.#replace(stored, updated)
  }

  /** Keeps the values of a program's environment as secrets: most of them are keys. */
  async #keepEnvironment(id: string, { env }: Partial<McpServerCreateInput>): Promise<void> {
    const entries = Object.entries(env ?? {}).map(([name, value]) => [secretKey('env', name), value])
    if (entries.length > 0)
      await this.#secrets.change(this.userId, id, (stored) => ({ ...stored, ...Object.fromEntries(entries) }))
  }
}
