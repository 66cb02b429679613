import { stringify } from 'yaml'
import { parseFrontMatter, splitFrontMatter } from '#main/extensions/front-matter'
import { portableFileName } from '#shared/files'
import { isRecord } from '#shared/lib'
import { PROJECT_PACKAGE_FILE, PROJECT_PACKAGE_SCHEMA } from '#shared/limits'
import type { Project, ProjectContextFile, ProjectCreateInput } from '#shared/projects'

const LONGEST_PACKAGE_NAME = 48

/** What a package says of its project, beside the instructions. */
export interface ProjectManifest {
  readonly schema: string
  readonly name: string
  readonly displayName: string
  readonly version: string
  readonly description?: string
  readonly restrictToWorkingDirectory?: boolean
  readonly starterPrompts?: readonly string[]
  readonly references?: readonly PackagedReference[]
  readonly skills?: readonly { readonly name: string; readonly bundled?: boolean }[]
  readonly connectors?: readonly { readonly name: string }[]
  readonly sampleId?: string
}

export interface PackagedReference extends Pick<ProjectContextFile, 'name' | 'kind'> {
  /** Its copy is in the package. */
  readonly included: boolean
}

export interface ParsedProjectMd {
  readonly manifest: ProjectManifest
  readonly instructions: string
}

/** What the libraries know of a project's skills and connectors, when it is exported. */
export interface ProjectManifestContext {
  readonly skillName: (id: string) => string | undefined
  readonly connectorName: (id: string) => string | undefined
  readonly bundledSkillNames: ReadonlySet<string>
  readonly includeReferences: boolean
}

/** The same, when it is imported. */
export interface ProjectImportContext {
  readonly skillId: (name: string) => string | undefined
  readonly connectorId: (name: string) => string | undefined
}

/** A name that every system takes for a folder. */
export const toPackageName = (text: string, fallback: string): string =>
  portableFileName(slugOf(text) || fallback)

const slugOf = (text: string): string =>
  text
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[^a-z\d_\s-]/g, '')
    .trim()
    .replace(/[\s_]+/g, '-')
    .replace(/-+/g, '-')
    .slice(0, LONGEST_PACKAGE_NAME)

const unlessEmpty = <Key extends string, Item>(key: Key, items: readonly Item[]) =>
  items.length > 0 ? ({ [key]: items } as Record<Key, readonly Item[]>) : {}

export const projectToManifest = (project: Project, context: ProjectManifestContext): ProjectManifest => ({
  schema: PROJECT_PACKAGE_SCHEMA,
  name: toPackageName(project.name, 'project'),
  displayName: project.name,
  version: '1.0.0',
  ...(project.description && { description: project.description }),
  ...(project.restrictToWorkingDirectory && { restrictToWorkingDirectory: true }),
  ...unlessEmpty('starterPrompts', project.starterPrompts),
  ...unlessEmpty(
    'references',
    project.contextFiles.map(({ name, kind }) => ({ name, kind, included: context.includeReferences })),
  ),
  ...unlessEmpty(
    'skills',
    project.skillIds.flatMap((id) => {
      const name = context.skillName(id)
      return name ? [{ name, ...(context.bundledSkillNames.has(name) && { bundled: true }) }] : []
    }),
  ),
  ...unlessEmpty(
    'connectors',
    project.mcpServerIds.flatMap((id) => {
      const name = context.connectorName(id)
      return name ? [{ name }] : []
    }),
  ),
  ...(project.sampleId && { sampleId: project.sampleId }),
})

export const renderProjectMd = (manifest: ProjectManifest, instructions: string): string =>
  `---\n${stringify(manifest, { lineWidth: 0 }).trimEnd()}\n---\n\n${instructions.trim()}\n`

const textIn = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined)

interface Named extends Readonly<Record<string, unknown>> {
  readonly name: string
}

const isNamed = (value: unknown): value is Named =>
  isRecord(value) && typeof value.name === 'string' && value.name !== ''

const namedIn = (value: unknown): readonly Named[] => (Array.isArray(value) ? value.filter(isNamed) : [])

/** Takes over what has the right form: a package can come from anywhere. */
export const parseProjectMd = (text: string): ParsedProjectMd => {
  const { yaml, body } = splitFrontMatter(text)
  const front = parseFrontMatter(yaml)
  const displayName = textIn(front.displayName)?.trim() || textIn(front.name)?.trim()
  if (!displayName) throw new Error(`${PROJECT_PACKAGE_FILE} doesn’t name its project.`)
  const description = textIn(front.description)
  const sampleId = textIn(front.sampleId)
  return {
    manifest: {
      schema: textIn(front.schema) ?? PROJECT_PACKAGE_SCHEMA,
      name: toPackageName(displayName, 'project'),
      displayName,
      version: String(front.version ?? ''),
      ...(description && { description }),
      restrictToWorkingDirectory: front.restrictToWorkingDirectory === true,
      starterPrompts: Array.isArray(front.starterPrompts)
        ? front.starterPrompts.filter((prompt) => typeof prompt === 'string')
        : [],
      references: namedIn(front.references).map((reference) => ({
        name: reference.name,
        kind: reference.kind === 'folder' ? 'folder' : 'file',
        included: reference.included === true,
      })),
      skills: namedIn(front.skills).map(({ name, bundled }) => ({ name, bundled: bundled === true })),
      connectors: namedIn(front.connectors).map(({ name }) => ({ name })),
      ...(sampleId && { sampleId }),
    },
    instructions: body.trim(),
  }
}

const findIds = (names: readonly { readonly name: string }[], find: (name: string) => string | undefined) => {
  const found = names.map(({ name }) => ({ name, id: find(name) }))
  return {
    ids: found.flatMap(({ id }) => (id ? [id] : [])),
    missing: found.filter(({ id }) => !id).map(({ name }) => name),
  }
}

/** The project that a package brings, as far as this computer has what it names. */
export const manifestToProjectInput = (
  { manifest, instructions }: ParsedProjectMd,
  context: ProjectImportContext,
): {
  readonly input: ProjectCreateInput
  readonly missingSkills: readonly string[]
  readonly missingConnectors: readonly string[]
} => {
  const skills = findIds(manifest.skills ?? [], context.skillId)
  const connectors = findIds(manifest.connectors ?? [], context.connectorId)
  return {
    input: {
      name: manifest.displayName.trim(),
      description: manifest.description ?? '',
      instructions,
      restrictToWorkingDirectory: manifest.restrictToWorkingDirectory === true,
      starterPrompts: manifest.starterPrompts ?? [],
      skillIds: skills.ids,
      mcpServerIds: connectors.ids,
      contextFiles: [],
      ...(manifest.sampleId && { sampleId: manifest.sampleId }),
    },
    missingSkills: skills.missing,
    missingConnectors: connectors.missing,
  }
}
