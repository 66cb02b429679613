import type { IconName } from '#shared/theme'
import { isTourKey, type TourKey } from '#shared/tours'
import { congrats, info, spotlight } from './builders.ts'
import {
  composerIntro,
  dictationWarmup,
  focusProgram,
  microphoneIntro,
  pauseResume,
  profileSwitchIntro,
  stopListeningInfo,
  tryOpen,
  voiceMouseInfo,
  workspaceTabIntro,
} from './step-sets.ts'
import type { TourStep } from './tour-step.ts'

export interface TourEntry {
  readonly key: TourKey
  /** Translation keys, as are those of the steps. */
  readonly label: string
  readonly description: string
  readonly icon: IconName
  readonly steps: readonly TourStep[]
}

interface Tour {
  readonly icon: IconName
  /** Where its description stands, if not under "learn". */
  readonly description?: string
  /** Shows with the welcome what people use for which programs. */
  readonly hasExamples?: true
  /** What comes after the welcome. */
  readonly steps: readonly TourStep[]
}

/** For programs in which people keep their hands on something else. */
const byVoice = (key: TourKey): TourStep[] => [
  microphoneIntro(),
  tryOpen(`tour:${key}.tryOpen.title`),
  profileSwitchIntro(),
  congrats(`tour:${key}.complete.description`),
]
const byTask = (key: TourKey): TourStep[] => [
  workspaceTabIntro('automate'),
  ...composerIntro('modeSelector:automate'),
  congrats(`tour:${key}.complete.description`),
]

const tours: Readonly<Record<TourKey, Tour>> = {
  microphone: {
    icon: 'microphone',
    steps: [
      microphoneIntro(),
      tryOpen('tour:microphone.tryOpen.title'),
      stopListeningInfo(),
      info('tour:microphone.finishedCommands.title', 'tour:microphone.finishedCommands.description'),
    ],
  },
  dictation: {
    icon: 'dictationOn',
    steps: [...dictationWarmup(), pauseResume(), congrats('tour:dictation.complete.description')],
  },
  controlExpanded: {
    icon: 'command',
    hasExamples: true,
    description: 'description',
    steps: [workspaceTabIntro('control'), profileSwitchIntro(), voiceMouseInfo()],
  },
  customControls: {
    icon: 'commandGlobal',
    description: 'rowDescription',
    steps: [
      spotlight('#controls-global', 'common:appControlsPanel.globalCommands', 'tour:customControls.global', {
        requiredState: 'controls:open',
      }),
      spotlight(
        '#controls-favorite',
        'common:appControlsPanel.favorites.title',
        'tour:customControls.favorites',
        { requiredState: 'controls:open' },
      ),
    ],
  },
  extensions: {
    icon: 'hub',
    description: 'rowDescription',
    steps: [
      spotlight('#extensions-pages', 'common:extensions.title', 'tour:extensions.pages', {
        targetWindow: 'main',
        requiredState: 'extensions:open',
      }),
    ],
  },
  figma: { icon: 'palette', steps: byVoice('figma') },
  editingVideos: { icon: 'play', steps: byVoice('editingVideos') },
  fpsGamePlay: { icon: 'game', steps: byVoice('fpsGamePlay') },
  customizingGameControls: { icon: 'joystick', steps: byVoice('customizingGameControls') },
  engineeringFlows: {
    icon: 'code',
    steps: [microphoneIntro(), tryOpen('tour:engineeringFlows.tryOpen.title'), ...byTask('engineeringFlows')],
  },
  handsFreeComputerControl: {
    icon: 'headMovement',
    steps: [
      microphoneIntro(),
      tryOpen('tour:handsFreeComputerControl.tryOpenWord.title'),
      voiceMouseInfo(),
      spotlight(
        '#camera-toggle',
        'tour:handsFreeComputerControl.turnOnCamera.title',
        'tour:handsFreeComputerControl.turnOnCamera.description',
        { targetWindow: 'main', requiredState: 'features:open', hideOverlay: true },
      ),
      spotlight(
        '#camera-toggle-button',
        'tour:handsFreeComputerControl.cameraInPanel.title',
        'tour:handsFreeComputerControl.cameraInPanel.description',
        { requiredState: 'camera:allowed', hideOverlay: true, awaits: 'camera', needs: 'camera' },
      ),
      spotlight(
        '#head-mouse-settings',
        'tour:handsFreeComputerControl.chooseHeadMouseMode.title',
        'tour:handsFreeComputerControl.chooseHeadMouseMode.description',
        { targetWindow: 'main', requiredState: 'camera:settings', hideOverlay: true },
      ),
      congrats('tour:handsFreeComputerControl.complete.description'),
    ],
  },
  handsFreeTypingDocumentCreation: {
    icon: 'fileText',
    steps: [...dictationWarmup(), congrats('tour:handsFreeTypingDocumentCreation.complete.description')],
  },
  documentSummary: {
    icon: 'summarize',
    steps: [
      ...composerIntro('modeSelector:summarize'),
      congrats('tour:documentSummary.congrats.description'),
    ],
  },
  developerBuildTests: { icon: 'terminal', steps: byTask('developerBuildTests') },
  classroomStudyTools: {
    icon: 'library',
    steps: [
      focusProgram('generate'),
      ...composerIntro('modeSelector:summarize'),
      congrats('tour:classroomStudyTools.complete.description'),
    ],
  },
  meetingNotesToFiles: { icon: 'listChecks', steps: byTask('meetingNotesToFiles') },
  notesToPresentation: { icon: 'presentationChart', steps: byTask('notesToPresentation') },
  organizeDownloads: { icon: 'folderOpen', steps: byTask('organizeDownloads') },
  outlookEmailProductivity: {
    icon: 'mail',
    steps: [
      ...dictationWarmup(),
      focusProgram('rewrite'),
      ...composerIntro('modeSelector:rewrite'),
      congrats('tour:outlookEmailProductivity.complete.description'),
    ],
  },
  voiceToTextSocialMedia: {
    icon: 'chat',
    steps: [...dictationWarmup(), congrats('tour:voiceToTextSocialMedia.complete.description')],
  },
  aiDocumentTranslation: {
    icon: 'translate',
    steps: [
      ...composerIntro('modeSelector:translate'),
      congrats('tour:aiDocumentTranslation.complete.description'),
    ],
  },
  excelAiAutomation: { icon: 'microsoftExcel', steps: byTask('excelAiAutomation') },
  webResearchCreateHtml: { icon: 'globe', steps: byTask('webResearchCreateHtml') },
  webResearchSummarize: { icon: 'search', steps: byTask('webResearchSummarize') },
}

/** The tour with all its steps; nothing for a key that no tour has. */
export const getTourStepsForKey = (key: string): TourEntry | undefined => {
  if (!isTourKey(key)) return undefined
  const { icon, description: place = 'learn', hasExamples, steps } = tours[key]
  const [label, description] = [`tour:${key}.tourLabel`, `tour:${key}.${place}`]
  const welcome = info(label, description, {
    targetWindow: steps[0]?.targetWindow ?? 'panel',
    dialog: hasExamples ? { body: 'usecaseSlider' } : {},
  })
  return { key, label, description, icon, steps: [welcome, ...steps] }
}
