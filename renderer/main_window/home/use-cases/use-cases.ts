import { getTourStepsForKey } from '#renderer/tour'
import type { InterestId } from '#shared/devices'
import type { IconName } from '#shared/theme'
import type { TourKey } from '#shared/tours'

/** The three things that Norvanta does; each has a colour of its own. */
export type Ability = 'control' | 'create' | 'automate'

export const abilityIcons: Readonly<Record<Ability, IconName>> = {
  control: 'command',
  create: 'sparkles',
  automate: 'ai',
}

/** An example of what people do with Norvanta, from beginning to end. */
export interface UseCase {
  /** Translation keys. */
  readonly title: string
  readonly description: string
  readonly abilities: readonly [Ability, ...Ability[]]
  readonly interests: readonly InterestId[]
  /** Programs by their own names. */
  readonly apps: readonly string[]
  /** Drawn as what comes in and what becomes of it. */
  readonly icons: readonly [IconName, IconName]
  /** The tour in which somebody tries it. */
  readonly tourKey?: TourKey
}

type Example = Omit<UseCase, 'title' | 'description' | 'icons' | 'tourKey'> & { readonly from: IconName }

/** Its tour tells what it is about, too. */
const withTour = (tourKey: TourKey, { from, ...example }: Example): UseCase => {
  const { label = '', description = '', icon = 'logo' } = getTourStepsForKey(tourKey) ?? {}
  return { ...example, title: label, description, icons: [from, icon], tourKey }
}

/** In the order in which they are shown. */
export const USE_CASES: readonly UseCase[] = [
  {
    title: 'usecases:examples.universalAppControl.title',
    description: 'usecases:examples.universalAppControl.description',
    abilities: ['control'],
    interests: ['adapt_access', 'everything'],
    apps: ['Chrome', 'Microsoft Word', 'Spotify'],
    icons: ['microphone', 'squaresFour'],
    tourKey: 'microphone',
  },
  withTour('editingVideos', {
    from: 'microphone',
    abilities: ['control'],
    interests: ['create_design'],
    apps: ['Adobe Premiere Pro', 'DaVinci Resolve'],
  }),
  withTour('figma', {
    from: 'microphone',
    abilities: ['control'],
    interests: ['create_design'],
    apps: ['Figma', 'Canva'],
  }),
  withTour('documentSummary', {
    from: 'files',
    abilities: ['create'],
    interests: ['analyze_report', 'communicate_collaborate'],
    apps: ['Microsoft Word', 'Google Docs'],
  }),
  withTour('excelAiAutomation', {
    from: 'chat',
    abilities: ['automate'],
    interests: ['analyze_report'],
    apps: ['Microsoft Excel'],
  }),
  withTour('outlookEmailProductivity', {
    from: 'dictationOn',
    abilities: ['control', 'create'],
    interests: ['communicate_collaborate', 'manage_organize', 'everything'],
    apps: ['Microsoft Outlook'],
  }),
  withTour('notesToPresentation', {
    from: 'notes',
    abilities: ['automate'],
    interests: ['analyze_report', 'learn_teach'],
    apps: ['Microsoft PowerPoint'],
  }),
  withTour('voiceToTextSocialMedia', {
    from: 'microphone',
    abilities: ['control'],
    interests: ['communicate_collaborate', 'everything'],
    apps: ['LinkedIn', 'Slack', 'Discord'],
  }),
  withTour('engineeringFlows', {
    from: 'microphone',
    abilities: ['control', 'automate'],
    interests: ['build_develop'],
    apps: ['Visual Studio', 'GitHub'],
  }),
  withTour('developerBuildTests', {
    from: 'code',
    abilities: ['automate'],
    interests: ['build_develop'],
    apps: ['GitHub'],
  }),
  withTour('fpsGamePlay', {
    from: 'microphone',
    abilities: ['control'],
    interests: ['game_play'],
    apps: ['Call of Duty'],
  }),
  withTour('customizingGameControls', {
    from: 'microphone',
    abilities: ['control'],
    interests: ['game_play'],
    apps: ['Minecraft'],
  }),
  withTour('classroomStudyTools', {
    from: 'notes',
    abilities: ['create'],
    interests: ['learn_teach'],
    apps: ['Google Docs', 'Microsoft Word'],
  }),
  withTour('meetingNotesToFiles', {
    from: 'notes',
    abilities: ['create', 'automate'],
    interests: ['communicate_collaborate', 'manage_organize'],
    apps: ['Microsoft Word', 'Microsoft Excel'],
  }),
  withTour('organizeDownloads', {
    from: 'download',
    abilities: ['automate'],
    interests: ['manage_organize', 'everything'],
    apps: [],
  }),
  withTour('handsFreeTypingDocumentCreation', {
    from: 'microphone',
    abilities: ['control', 'create'],
    interests: ['adapt_access', 'learn_teach'],
    apps: ['Microsoft Word', 'Google Docs'],
  }),
  withTour('handsFreeComputerControl', {
    from: 'camera',
    abilities: ['control'],
    interests: ['adapt_access', 'game_play'],
    apps: [],
  }),
  withTour('aiDocumentTranslation', {
    from: 'fileText',
    abilities: ['create'],
    interests: ['communicate_collaborate', 'learn_teach'],
    apps: ['Microsoft Word'],
  }),
  withTour('webResearchCreateHtml', {
    from: 'search',
    abilities: ['automate'],
    interests: ['create_design', 'build_develop'],
    apps: ['Chrome', 'Microsoft Edge'],
  }),
  withTour('webResearchSummarize', {
    from: 'globe',
    abilities: ['automate'],
    interests: ['analyze_report'],
    apps: ['Chrome', 'Microsoft Edge'],
  }),
]
