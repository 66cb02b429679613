import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { stringify } from 'yaml'
import { createLogger, writeFileAtomic } from '#main/node'
import type { SkillMdContents } from '#shared/extensions'
import { isRecord, messageOf } from '#shared/lib'
import { parseFrontMatter, readMarkdownFile, splitFrontMatter } from '../../front-matter/index.ts'

export const SKILL_MD = 'SKILL.md'

const logger = createLogger('[SkillsService]:')

const sources = ['imported', 'organization', 'marketplace'] as const
const visibilities = ['organization', 'public'] as const
const productKeys = new Set(
  [
    'source',
    'enabled',
    'activation',
    'visibility',
    'created-at',
    'updated-at',
    'keywords',
    'publisher',
    'display-name',
    'shared-id',
    'remote-id',
    'remote-version',
    'remote-checksum',
    'remote-fingerprint',
    'organization-id',
    'is-official',
  ].map((key) => `norvanta-${key}`),
)

const readFrontMatter = (yaml: string, path: string): Readonly<Record<string, unknown>> => {
  try {
    return parseFrontMatter(yaml)
  } catch (error) {
    logger.warn(`Failed to parse frontmatter for ${path}:`, messageOf(error))
    return {}
  }
}

const without = (record: Readonly<Record<string, unknown>>, isLeftOut: (key: string) => boolean) =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !isLeftOut(key)))

const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

const keywordsOf = (value: unknown): readonly string[] | undefined => {
  if (!value) return undefined
  if (typeof value !== 'string') throw new Error('Its keywords are no text.')
  const keywords = value.split(',').map((keyword) => keyword.trim().toLowerCase())
  const written = keywords.filter((keyword) => keyword !== '')
  return written.length > 0 ? written : undefined
}

const timeOf = (value: unknown): number => {
  const time = Number(value)
  return Number.isFinite(time) && time > 0 ? time : Date.now()
}

const numberOf = (value: unknown): number | undefined => {
  if (value === undefined || value === null || value === '') return undefined
  const number = Number(value)
  return Number.isFinite(number) ? number : undefined
}

/** Reads the file SKILL.md of a folder. Fails when it can't be read. */
export const parseSkillMd = async (folder: string): Promise<SkillMdContents> => {
  const path = join(folder, SKILL_MD)
  const { yaml, body } = splitFrontMatter(await readMarkdownFile(path))
  const front = readFrontMatter(yaml, path)
  const metadata = isRecord(front.metadata) ? front.metadata : {}
  const of = (key: string) => metadata[`norvanta-${key}`]
  const optional = (key: string) => (of(key) ? String(of(key)) : undefined)
  return {
    name: textOf(front.name),
    description: textOf(front.description),
    keywords: keywordsOf(of('keywords')),
    source: sources.find((source) => source === of('source')) ?? 'user',
    enabled: of('enabled') !== 'false',
    activation: of('activation') === 'auto' ? 'auto' : 'manual',
    visibility: visibilities.find((visibility) => visibility === of('visibility')) ?? 'private',
    publisher: optional('publisher'),
    displayName: optional('display-name'),
    sharedId: optional('shared-id'),
    createdAt: timeOf(of('created-at')),
    updatedAt: timeOf(of('updated-at')),
    remoteId: optional('remote-id'),
    remoteVersion: numberOf(of('remote-version')),
    remoteChecksum: optional('remote-checksum'),
    remoteFingerprint: optional('remote-fingerprint'),
    organizationId: optional('organization-id'),
    isOfficial: of('is-official') === 'true' ? true : undefined,
    extraFrontmatter: without(front, (key) => ['name', 'description', 'metadata'].includes(key)),
    extraMetadata: without(metadata, (key) => productKeys.has(key)),
    body: body.trimStart(),
  }
}

/** Other programs read these values as texts, so all of them are written as texts. */
const metadataOf = (contents: SkillMdContents) => {
  const { keywords, publisher, displayName, sharedId, organizationId } = contents
  const { remoteId, remoteVersion, remoteChecksum, remoteFingerprint } = contents
  return {
    ...contents.extraMetadata,
    'norvanta-source': contents.source,
    'norvanta-enabled': String(contents.enabled),
    'norvanta-activation': contents.activation,
    'norvanta-visibility': contents.visibility,
    'norvanta-created-at': String(contents.createdAt),
    'norvanta-updated-at': String(contents.updatedAt),
    ...(keywords?.length && { 'norvanta-keywords': keywords.join(', ') }),
    ...(publisher && { 'norvanta-publisher': publisher }),
    ...(displayName && { 'norvanta-display-name': displayName }),
    ...(sharedId && { 'norvanta-shared-id': sharedId }),
    ...(remoteId && { 'norvanta-remote-id': remoteId }),
    ...(remoteVersion !== undefined && { 'norvanta-remote-version': String(remoteVersion) }),
    ...(remoteChecksum && { 'norvanta-remote-checksum': remoteChecksum }),
    ...(remoteFingerprint && { 'norvanta-remote-fingerprint': remoteFingerprint }),
    ...(organizationId && { 'norvanta-organization-id': organizationId }),
    ...(contents.isOfficial && { 'norvanta-is-official': 'true' }),
  }
}

/** Replaces the file SKILL.md of a folder, which is made when it isn't there. */
export const writeSkillMd = async (folder: string, contents: SkillMdContents): Promise<void> => {
  const { name, description, extraFrontmatter, body } = contents
  const front = { name, description: description.trim(), ...extraFrontmatter, metadata: metadataOf(contents) }
  await mkdir(folder, { recursive: true })
  const text = `---\n${stringify(front, { indent: 2 }).trim()}\n---\n\n${body.trim()}\n`
  await writeFileAtomic(join(folder, SKILL_MD), text)
}
