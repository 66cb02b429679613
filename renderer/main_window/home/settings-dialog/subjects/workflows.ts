import { useDeviceStore } from '#renderer/controls'
import { TavicorDesktopVirtualDeviceTypeId, type UserDevice } from '#shared/devices'
import { type DocumentTemplates, WORKFLOW_LONG_TASK_MODES } from '#shared/settings'
import type { SettingDefinition, SettingsSubject } from '../registry.ts'
import { InvertedSwitchWidget, LinesWidget, SwitchWidget, selectWidget, TextWidget } from '../widgets.tsx'
import {
  AiNewFilesFolderSetting,
  AiWorkspaceFolderSetting,
  documentTemplateSetting,
} from './path-settings.tsx'

const texts = 'common:aiWorkflows.settings'
const place = { section: 'device', subSection: 'workflows' } as const
const isOwnComputer = ({ id }: UserDevice) => id === useDeviceStore.getState().virtualDeviceId

const named = (id: string, name: string) => ({
  id,
  labelKey: `${texts}.${name}.title`,
  descriptionKey: `${texts}.${name}.description`,
})

/** Belongs to the account, and can be changed from every computer. */
const ofDevice = (id: string, name: string): SettingDefinition => ({
  ...place,
  ...named(id, name),
  store: 'device',
  path: `genAISettings.${id}`,
  isFor: ({ device }) => device.deviceType?.id === TavicorDesktopVirtualDeviceTypeId,
})

const ofComputer = (id: string, more: Partial<SettingDefinition>): SettingDefinition => ({
  ...place,
  id,
  labelKey: '',
  store: 'local',
  path: id,
  isFor: isOwnComputer,
  ...more,
})

const template = (id: string, kind: keyof DocumentTemplates) =>
  ofComputer(id, {
    labelKey: `common:appSettings.documentTemplates.${kind}`,
    path: `documentTemplates.${kind}`,
  })

const options = (name: string, values: readonly string[]) =>
  values.map((value) => ({ value, labelKey: `${texts}.${name}.${value}` }))

const ThinkingLevel = selectWidget(options('thinkingLevel', ['low', 'medium', 'high', 'max']))

/** How the assistant works, and where it may. */
export const workflows: SettingsSubject = {
  settings: [
    ofDevice('workflowThinkingLevel', 'thinkingLevel'),
    ofDevice('additionalWorkflowPrompt', 'preferences'),
    ofDevice('disableButtonNames', 'blockedButtons'),
    ofComputer('workflowLongTasks', named('workflowLongTasks', 'longTasks')),
    ofComputer('aiWorkspaceFolder', { labelKey: 'common:appSettings.aiWorkspace.title' }),
    ofComputer('restrictAiToFolder', {
      labelKey: 'common:appSettings.aiWorkspace.restrictQuestion',
      descriptionKey: 'common:appSettings.aiWorkspace.restrictDescription',
      settingsGuardFlag: 'aiWorkspaceFolderNotSet',
    }),
    ofComputer('aiNewFilesFolder', { labelKey: 'common:appSettings.aiNewFiles.title' }),
    template('documentTemplateDocx', 'docx'),
    template('documentTemplatePptx', 'pptx'),
    template('documentTemplateXlsx', 'xlsx'),
    ofComputer(
      'preferBrowserVisibleForAutomation',
      named('preferBrowserVisibleForAutomation', 'showBrowser'),
    ),
    ofComputer('disableSkillScripts', named('disableSkillScripts', 'skillScripts')),
    ofComputer('disableDynamicMcpTools', named('disableDynamicMcpTools', 'connectorTools')),
    ofComputer('disableRemoteWorkflows', named('disableRemoteWorkflows', 'remote')),
  ],
  widgets: {
    workflowThinkingLevel: (props) => ThinkingLevel({ ...props, value: props.value ?? 'medium' }),
    additionalWorkflowPrompt: TextWidget,
    disableButtonNames: LinesWidget,
    workflowLongTasks: selectWidget(options('longTasks', WORKFLOW_LONG_TASK_MODES)),
    aiWorkspaceFolder: AiWorkspaceFolderSetting,
    restrictAiToFolder: SwitchWidget,
    aiNewFilesFolder: AiNewFilesFolderSetting,
    documentTemplateDocx: documentTemplateSetting('docx'),
    documentTemplatePptx: documentTemplateSetting('pptx'),
    documentTemplateXlsx: documentTemplateSetting('xlsx'),
    preferBrowserVisibleForAutomation: SwitchWidget,
    disableSkillScripts: InvertedSwitchWidget,
    disableDynamicMcpTools: InvertedSwitchWidget,
    disableRemoteWorkflows: InvertedSwitchWidget,
  },
  subSections: {
    workflows: { labelKey: `${texts}.title`, settingsGuardFlag: 'disableAiWorkflows' },
  },
}
