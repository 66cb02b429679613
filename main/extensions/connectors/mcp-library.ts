import { mkdir, readdir, rm, rmdir } from 'node:fs/promises'
import { join } from 'node:path'
import { ANONYMOUS_BUCKET, createLogger, renamePatiently, type UserId, userBucket } from '#main/node'
import {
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
import { given, initializeQueue } from '#shared/lib'
import { registrySettingsOf, withNewVersion } from './new-version.ts'
import { ownFile } from './own-file.ts'
import { parseConfig, writeConfig } from './registration-file.ts'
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

/**
 * The servers of each user, as files on the disk, and their secrets beside them. One thing is done after another.
 * What takes its time, such as a sign-in, names the user for whom it began: nothing of it lands with somebody else.
 */
export class McpLibrary {
  readonly #baseDir: string
  readonly #secrets: ConnectorSecrets
  readonly #queue = initializeQueue()
  #userId: UserId = null

  constructor(baseDir: string, secrets: ConnectorSecrets) {
    this.#baseDir = baseDir
    this.#secrets = secrets
  }

  get userId(): UserId {
    return this.#userId
  }

  /** Goes on with the servers of this user, who also gets those that belong to nobody. */
  setUser(userId: UserId): Promise<void> {
    this.#userId = userId
    return this.#queue.run(async () => {
      if (userId !== null) await this.#adoptUnownedServers(userId)
    })
  }

  /** Lists the connectors: those that are switched on first, then by their names. */
  list(): Promise<readonly McpServer[]> {
    return this.#run((userId) => this.#list(userId))
  }

  /** With its secrets; null for one that isn't there any more. */
  read(
    id: string,
    userId: UserId = this.#userId,
  ): Promise<{ registration: McpServerRegistration; secrets: SecretEntries } | null> {
    return this.#queue.run(async () => {
      const registration = await parseConfig(this.#pathOf(userId, id))
      return registration && { registration, secrets: await this.#secrets.read(userId, id) }
    })
  }

  /** All keys and tokens of the person's servers. */
  secretTexts(): Promise<readonly string[]> {
    return this.#run(async (userId) => {
      const entries = await this.#secrets.readAll(userId, await this.#idsOf(userId))
      return entries.flatMap((stored) => {
        const { oauthTokens: _, ...secrets } = stored
        const { access_token = '', refresh_token = '' } = readTokens(stored) ?? {}
        return [...Object.values(secrets), access_token, refresh_token]
      })
    })
  }

  create(input: McpServerCreateInput): Promise<McpServer> {
    return this.#run((userId) => this.#create(userId, input, { source: 'user' }))
  }

  update(change: McpServerUpdate): Promise<McpServer> {
    return this.#run((userId) => this.#update(userId, change))
  }

  /** Adds a server of the registry, or brings the one with the same `remoteId` up to date. */
  importRegistration(input: McpServerCreateInput, meta: McpRemoteMeta): Promise<McpServer> {
    return this.#run(async (userId) => {
      const source = meta.source ?? (meta.organizationId ? 'organization' : 'marketplace')
      const origin = { ...given(meta), source, registrySettings: registrySettingsOf(input) }
      const installed = meta.remoteId
        ? (await this.#list(userId)).find(({ remoteId }) => remoteId === meta.remoteId)
        : undefined
      if (!installed) return this.#create(userId, input, origin)
      await this.#refresh(userId, installed, input)
      // What the person made and published stays theirs, and so does the name that they gave it.
      const isOwn = installed.source === 'user'
      const displayName = installed.displayName && meta.displayName
      return this.#stamp(userId, installed.id, { ...origin, displayName, source: isOwn ? 'user' : source })
    })
  }

  /** Notes to which entry of the registry a server belongs that the person has just shared. */
  setRemoteMeta(id: string, meta: McpRemoteMeta): Promise<McpServer> {
    return this.#run(async (userId) => {
      const isOwn = meta.sharedId === undefined
      const registrySettings = isOwn ? registrySettingsOf(await this.#get(userId, id)) : undefined
      return this.#stamp(userId, id, { ...meta, registrySettings })
    })
  }

  /** Switches servers off, and gives how many were. */
  disable(ids: readonly string[]): Promise<number> {
    return this.#run(async (userId) => {
      const servers = await this.#list(userId)
      const wanted = servers.filter(({ id, enabled }) => enabled && ids.includes(id))
      for (const { id } of wanted) await this.#update(userId, { id, enabled: false })
      return wanted.length
    })
  }

  delete(id: string): Promise<void> {
    return this.#run(async (userId) => {
      await rm(this.#pathOf(userId, id), { force: true })
      await this.#secrets.remove(userId, id)
    })
  }

  setSecret(id: string, kind: McpSecretKind, name: string | undefined, value: string): Promise<McpServer> {
    return this.changeSecrets(id, (entries) => ({ ...entries, [secretKey(kind, name)]: value }))
  }

  clearSecret(id: string, kind: McpSecretKind, name?: string): Promise<McpServer> {
    return this.changeSecrets(id, ({ [secretKey(kind, name)]: _cleared, ...others }) => others)
  }

  /** Fails for a server that is gone, and for a user who has left meanwhile. */
  changeSecrets(
    id: string,
    change: (entries: SecretEntries, server: McpServerRegistration) => SecretEntries,
    startedFor: UserId = this.#userId,
  ): Promise<McpServer> {
    return this.#run(async (userId) => {
      if (userId !== startedFor) throw new Error('Somebody else has signed in meanwhile.')
      const registration = await this.#get(userId, id)
      const entries = await this.#secrets.change(userId, id, (stored) => change(stored, registration))
      return listed(registration, entries)
    })
  }

  setOauthClientCredentials(
    id: string,
    { clientId, clientSecret }: { readonly clientId?: string; readonly clientSecret?: string },
  ): Promise<McpServer> {
    return this.#run(async (userId) => {
      const stored = await this.#get(userId, id)
      const server = await this.#replace(userId, stored, {
        ...stored,
        ...(clientId && { oauthClientId: clientId }),
      })
      if (!clientSecret) return server
      const secrets = { oauthClientSecret: clientSecret }
      await this.#secrets.change(userId, id, (entries) => ({ ...entries, ...secrets }))
      return this.#listedOf(userId, await this.#get(userId, id))
    })
  }

  /** Notes how a connection went. A server that is gone is left alone, and so is that of another user. */
  persistConnectionResult(id: string, result: McpConnectionResult, startedFor: UserId): Promise<void> {
    return this.#run(async (userId) => {
      const stored = userId === startedFor ? await parseConfig(this.#pathOf(userId, id)) : null
      if (!stored) return
      const { status, tools, error } = result
      const names = new Set(tools.map(({ name }) => name))
      await writeConfig(this.#pathOf(userId, id), {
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

  #run<Result>(task: (userId: UserId) => Promise<Result>): Promise<Result> {
    const userId = this.#userId
    return this.#queue.run(() => task(userId))
  }

  #folderOf(userId: UserId): string {
    return join(this.#baseDir, userBucket(userId), 'servers')
  }

  #pathOf(userId: UserId, id: string): string {
    return ownFile(this.#folderOf(userId), id)
  }

  async #idsOf(userId: UserId): Promise<readonly string[]> {
    const folder = this.#folderOf(userId)
    await mkdir(folder, { recursive: true })
    const entries = await readdir(folder, { withFileTypes: true })
    return entries.flatMap((entry) =>
      entry.isFile() && entry.name.endsWith('.json') ? [entry.name.slice(0, -'.json'.length)] : [],
    )
  }

  async #list(userId: UserId): Promise<readonly McpServer[]> {
    const servers = await Promise.all(
      (await this.#idsOf(userId)).map(async (id) => {
        const registration = await parseConfig(this.#pathOf(userId, id))
        return registration && this.#listedOf(userId, registration)
      }),
    )
    return servers
      .filter((server) => server !== null)
      .sort((one, other) => Number(other.enabled) - Number(one.enabled) || one.name.localeCompare(other.name))
  }

  async #get(userId: UserId, id: string): Promise<McpServerRegistration> {
    const registration = await parseConfig(this.#pathOf(userId, id))
    if (!registration) throw new Error(`MCP server "${id}" not found.`)
    return registration
  }

  async #listedOf(userId: UserId, registration: McpServerRegistration): Promise<McpServer> {
    return listed(registration, await this.#secrets.read(userId, registration.id))
  }

  async #stamp(
    userId: UserId,
    id: string,
    meta: McpRemoteMeta & Pick<McpServerRegistration, 'registrySettings'>,
  ): Promise<McpServer> {
    return this.#write(userId, { ...(await this.#get(userId, id)), ...given(meta), updatedAt: Date.now() })
  }

  async #write(userId: UserId, registration: McpServerRegistration): Promise<McpServer> {
    await writeConfig(this.#pathOf(userId, registration.id), registration)
    return this.#listedOf(userId, registration)
  }

  async #create(
    userId: UserId,
    input: McpServerCreateInput,
    origin: McpRemoteMeta & Pick<McpServerRegistration, 'source' | 'registrySettings'>,
  ): Promise<McpServer> {
    assertValid(validateMcpName(input.name))
    assertValid(validateMcpDescription(input.description))
    assertValid(validateTransportConfig(input))
    const wanted = slugifyMcpName(input.name) || input.name.trim()
    const servers = await this.#list(userId)
    const taken = [...servers.flatMap(({ id, name }) => [id, name]), ...(await this.#idsOf(userId))]
    const id = await findFreeName(wanted, (free) => portableFileName(free) === free && !taken.includes(free))
    const now = Date.now()
    // A former server of this name may have left some, if Norvanta was ended while it was removed.
    await this.#secrets.remove(userId, id)
    await this.#keepEnvironment(userId, id, input)
    return this.#write(userId, {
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
  async #refresh(userId: UserId, { id }: McpServer, input: McpServerCreateInput): Promise<void> {
    const stored = await this.#get(userId, id)
    const settings = registrySettingsOf(input)
    const next = withNewVersion(stored, settings)
    assertValid(validateMcpDescription(next.description))
    assertValid(validateTransportConfig(next))
    if (placesOf(next) === placesOf(stored)) {
      await this.#replace(userId, stored, next)
      return
    }
    logger.warn(`"${id}" leads elsewhere now, so it is switched off and its secrets are forgotten`)
    await this.#secrets.remove(userId, id)
    const safe = { enabled: false, requireApproval: true, connectionStatus: 'unknown' } as const
    await this.#replace(userId, stored, { ...next, env: undefined, headers: settings.headers, ...safe })
  }

  /** Writes a changed server. What was signed in with another client, or to another server, is of no use to it. */
  async #replace(
    userId: UserId,
    stored: McpServerRegistration,
    next: McpServerRegistration,
  ): Promise<McpServer> {
    const { id, oauthClientId } = stored
    const isRotated = oauthClientId && next.oauthClientId && oauthClientId !== next.oauthClientId
    if (isRotated) logger.info(`OAuth client id rotated for "${id}" — cleared tokens to force a re-auth.`)
    if ((isRotated || placesOf(next) !== placesOf(stored)) && (await this.#secrets.has(userId, id)))
      await this.#secrets.change(userId, id, ({ oauthTokens: _forgotten, ...others }) => others)
    return this.#write(userId, { ...next, updatedAt: Date.now() })
  }

  async #update(userId: UserId, { id, ...change }: McpServerUpdate): Promise<McpServer> {
    const stored = await this.#get(userId, id)
    const name = change.name?.trim() ?? stored.name
    if (name !== stored.name) assertValid(validateMcpName(name))
    if (change.description !== undefined) assertValid(validateMcpDescription(change.description))
    const others = name === stored.name ? [] : await this.#list(userId)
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
    await this.#keepEnvironment(userId, id, { env: { ...stored.env, ...change.env } })
    return this.#replace(userId, stored, updated)
  }

  /** Keeps the values of a program's environment as secrets: most of them are keys. */
  async #keepEnvironment(userId: UserId, id: string, { env }: Partial<McpServerCreateInput>): Promise<void> {
    const entries = Object.entries(env ?? {}).map(([name, value]) => [secretKey('env', name), value])
    if (entries.length > 0)
      await this.#secrets.change(userId, id, (stored) => ({ ...stored, ...Object.fromEntries(entries) }))
  }

  /**
   * Gives servers that were set up while nobody was signed in to the next user, unless they have one of that
   * name.
   */
  async #adoptUnownedServers(userId: UserId): Promise<void> {
    const taken = new Set(await this.#idsOf(userId))
    for (const id of await this.#idsOf(null)) {
      if (taken.has(id)) {
        logger.warn(`Left unowned server "${id}.json" in place — the id is taken`)
        continue
      }
      try {
        // The secrets first, and the old ones last: without them the server would be of no use to anybody.
        await this.#secrets.copy(null, userId, id)
        await renamePatiently(this.#pathOf(null, id), this.#pathOf(userId, id))
        await this.#secrets.remove(null, id)
      } catch (error) {
        logger.warn(`Failed to adopt unowned server "${id}.json":`, error)
      }
    }
    await rmdir(this.#folderOf(null)).catch(() => {})
    await this.#secrets.tidy(null)
    await rmdir(join(this.#baseDir, ANONYMOUS_BUCKET)).catch(() => {})
  }
}
