import { compact, uniq, uniqBy } from 'es-toolkit'
import { fileNameFromPath } from '#shared/files'
import {
  PROJECT_DESCRIPTION_MAX_LENGTH,
  PROJECT_INSTRUCTIONS_MAX_LENGTH,
  PROJECT_NAME_MAX_LENGTH,
  PROJECT_STARTER_PROMPTS_MAX,
} from '#shared/limits'
import type { ProjectContextFile, ProjectFields } from './records.ts'

const LONGEST_STARTER_PROMPT = 2000

type Given = Partial<ProjectFields>
type Normalizers = { readonly [Field in keyof Given]: (value: NonNullable<Given[Field]>) => Given[Field] }

const shortened = (limit: number) => (text: string) => text.trim().slice(0, limit)
const listed = (texts: readonly string[]): readonly string[] =>
  uniq(compact(texts.map((text) => text.trim())))

const normalizeFiles = (files: readonly ProjectContextFile[]): readonly ProjectContextFile[] =>
  uniqBy(
    files.map((file) => ({ ...file, path: file.path.trim() })).filter(({ path }) => path !== ''),
    ({ path }) => path,
  ).map(({ path, name, kind }) => ({ path, name: name.trim() || fileNameFromPath(path), kind }))

const normalizers: Normalizers = {
  name: shortened(PROJECT_NAME_MAX_LENGTH),
  description: shortened(PROJECT_DESCRIPTION_MAX_LENGTH),
  instructions: shortened(PROJECT_INSTRUCTIONS_MAX_LENGTH),
  workingDirectory: (path) => path.trim() || null,
  contextFiles: normalizeFiles,
  skillIds: listed,
  mcpServerIds: listed,
  starterPrompts: (prompts) =>
    listed(prompts).slice(0, PROJECT_STARTER_PROMPTS_MAX).map(shortened(LONGEST_STARTER_PROMPT)),
}

export const emptyProject: ProjectFields = {
  name: '',
  description: '',
  workingDirectory: null,
  restrictToWorkingDirectory: false,
  instructions: '',
  contextFiles: [],
  skillIds: [],
  mcpServerIds: [],
  starterPrompts: [],
}

/** Brings the fields that are given into the form in which they are stored. Others stay out, or as they are. */
export const normalizeProjectFields = <Fields extends Given>(fields: Fields): Fields =>
  Object.fromEntries(
    Object.entries(fields).map(([field, value]) => {
      const normalize = normalizers[field as keyof Normalizers] as ((value: unknown) => unknown) | undefined
      return [field, normalize && value !== null && value !== undefined ? normalize(value) : value]
    }),
  ) as Fields
