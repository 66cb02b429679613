import type { ToolPolicy } from '#shared/automation'
import { isRecord } from '#shared/lib'
import {
  type DocumentTemplates,
  type LocalAppSettings,
  type UiThemeType,
  WORKFLOW_LONG_TASK_MODES,
} from '#shared/settings'
import { validateToolPolicy } from '../runs/index.ts'
import { asFolder, asTemplate } from './written-paths.ts'

type Section = Readonly<Record<string, unknown>>

const THEMES: readonly UiThemeType[] = ['system', 'light', 'dark']
const THINKING_LEVELS = ['low', 'medium', 'high', 'max'] as const
const LARGEST_HISTORY = 100_000

/** Names of the settings that can be written, by their sections. */
const writable: Readonly<Record<string, readonly string[]>> = {
  files: ['workspaceFolder', 'newFilesFolder', 'restrictToWorkspaceFolder', 'documentTemplates'],
  agent: [
    'allowSkillScripts',
    'dynamicMcpTools',
    'showBrowserDuringAutomation',
    'allowRemoteWorkflows',
    'historyRetentionLimit',
    'longTasks',
  ],
  appearance: ['theme', 'launchAtStartup'],
  automate: ['defaultThinkingLevel', 'toolPolicy'],
}

const readOnly: Readonly<Record<string, string>> = {
  audio: 'audio is read-only here: use PUT /v1/audio/input to choose the microphone',
  language:
    'language is read-only here: languages are saved to the Norvanta account; change them in Norvanta settings',
  'files.effectiveNewFilesFolder':
    'files.effectiveNewFilesFolder is read-only: it is derived — set files.newFilesFolder instead',
}

const requireWritable = (name: string): void => {
  if (Object.hasOwn(readOnly, name)) throw new Error(readOnly[name])
}

const sectionsOf = (body: unknown): Readonly<Record<string, Section>> => {
  if (!isRecord(body)) throw new Error('The request body must be an object')
  for (const [section, fields] of Object.entries(body)) {
    requireWritable(section)
    const known = Object.hasOwn(writable, section) ? writable[section] : undefined
    if (!known) throw new Error(`Unknown settings section: ${section}`)
    if (!isRecord(fields)) throw new Error(`${section} must be an object`)
    for (const field of Object.keys(fields)) {
      requireWritable(`${section}.${field}`)
      if (!known.includes(field)) throw new Error(`Unknown setting: ${section}.${field}`)
    }
  }
  return body as Readonly<Record<string, Section>>
}

const asFlag = (value: unknown, name: string): boolean => {
  if (typeof value !== 'boolean') throw new Error(`${name} must be true or false`)
  return value
}

const asOneOf = <Choice extends string>(value: unknown, name: string, choices: readonly Choice[]): Choice => {
  const found = choices.find((choice) => choice === value)
  if (found === undefined) throw new Error(`${name} must be one of ${choices.join(', ')}`)
  return found
}

const templatesOf = async (value: unknown): Promise<Partial<DocumentTemplates>> => {
  const name = 'files.documentTemplates'
  if (!isRecord(value)) throw new Error(`${name} must be an object`)
  const templates: Partial<DocumentTemplates> = {}
  for (const [kind, path] of Object.entries(value)) {
    if (kind !== 'docx' && kind !== 'pptx' && kind !== 'xlsx')
      throw new Error(`${name}.${kind} is not a template kind (docx, pptx, xlsx)`)
    templates[kind] = await asTemplate(path, `${name}.${kind}`, kind)
  }
  return templates
}

const historyLimitOf = (value: unknown): number => {
  if (!Number.isInteger(value) || Number(value) < 1 || Number(value) > LARGEST_HISTORY)
    throw new Error(`agent.historyRetentionLimit must be an integer from 1 to ${LARGEST_HISTORY}`)
  return Number(value)
}

const thinkingLevelOf = (value: unknown) => {
  const level = value === null ? null : THINKING_LEVELS.find((one) => one === value)
  if (level === undefined)
    throw new Error(`automate.defaultThinkingLevel must be one of ${THINKING_LEVELS.join(', ')}, or null`)
  return level
}

export interface SettingsChanges {
  readonly settings: Partial<Omit<LocalAppSettings, 'documentTemplates'>>
  /** Templates for some kinds of documents. Those for other kinds stay. */
  readonly templates: Partial<DocumentTemplates>
  /** Null takes a preference away; empty when none was named. */
  readonly preferences: {
    readonly defaultThinkingLevel?: string | null
    readonly toolPolicy?: ToolPolicy | null
  }
}

/** Reads what a program wants to change. Nothing is changed when one part of it can't be. */
export const readSettingsChanges = async (
  body: unknown,
  current: () => LocalAppSettings,
): Promise<SettingsChanges> => {
  const { files = {}, agent = {}, appearance = {}, automate = {} } = sectionsOf(body)
  const settings: Partial<LocalAppSettings> = {}
  if (files.workspaceFolder !== undefined)
    settings.aiWorkspaceFolder = await asFolder(files.workspaceFolder, 'files.workspaceFolder')
  if (files.newFilesFolder !== undefined)
    settings.aiNewFilesFolder = await asFolder(files.newFilesFolder, 'files.newFilesFolder')
  if (files.restrictToWorkspaceFolder !== undefined)
    settings.restrictAiToFolder = asFlag(files.restrictToWorkspaceFolder, 'files.restrictToWorkspaceFolder')
  const wanted = { ...current(), ...settings }
  if (wanted.restrictAiToFolder && !wanted.aiWorkspaceFolder)
    throw new Error('files.restrictToWorkspaceFolder needs files.workspaceFolder to be set')
  const templates = files.documentTemplates === undefined ? {} : await templatesOf(files.documentTemplates)

  const flag = (name: string, take: (value: boolean) => void) => {
    if (agent[name] !== undefined) take(asFlag(agent[name], `agent.${name}`))
  }
  flag('allowSkillScripts', (isOn) => {
    settings.disableSkillScripts = !isOn
  })
  flag('dynamicMcpTools', (isOn) => {
    settings.disableDynamicMcpTools = !isOn
  })
  flag('showBrowserDuringAutomation', (isOn) => {
    settings.preferBrowserVisibleForAutomation = isOn
  })
  flag('allowRemoteWorkflows', (isOn) => {
    settings.disableRemoteWorkflows = !isOn
  })
  if (agent.historyRetentionLimit !== undefined)
    settings.historyRetentionLimit = historyLimitOf(agent.historyRetentionLimit)
  if (agent.longTasks !== undefined)
    settings.workflowLongTasks = asOneOf(agent.longTasks, 'agent.longTasks', WORKFLOW_LONG_TASK_MODES)
  if (appearance.theme !== undefined)
    settings.uiThemeType = asOneOf(appearance.theme, 'appearance.theme', THEMES)
  if (appearance.launchAtStartup !== undefined)
    settings.autoStartOnStartup = asFlag(appearance.launchAtStartup, 'appearance.launchAtStartup')

  const { defaultThinkingLevel, toolPolicy } = automate
  const level = defaultThinkingLevel === undefined ? undefined : thinkingLevelOf(defaultThinkingLevel)
  const policy = validateToolPolicy(toolPolicy, 'automate.toolPolicy') ?? {}
  return {
    settings,
    templates,
    preferences: {
      ...(level !== undefined && { defaultThinkingLevel: level }),
      ...(toolPolicy !== undefined && { toolPolicy: Object.keys(policy).length > 0 ? policy : null }),
    },
  }
}
