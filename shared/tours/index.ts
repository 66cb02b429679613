/** Guided tours by their keys, which help articles name and windows show. */

/** Tours of Norvanta itself, in the order in which they are offered. */
export const TourOrder = [
  'microphone',
  'dictation',
  'controlExpanded',
  'customControls',
  'extensions',
] as const

/** Tours that belong to one example of what people do with Norvanta. */
export const exampleTours = [
  'figma',
  'editingVideos',
  'fpsGamePlay',
  'customizingGameControls',
  'engineeringFlows',
  'handsFreeComputerControl',
  'handsFreeTypingDocumentCreation',
  'documentSummary',
  'developerBuildTests',
  'classroomStudyTools',
  'meetingNotesToFiles',
  'notesToPresentation',
  'organizeDownloads',
  'outlookEmailProductivity',
  'voiceToTextSocialMedia',
  'aiDocumentTranslation',
  'excelAiAutomation',
  'webResearchCreateHtml',
  'webResearchSummarize',
] as const

export type TourKey = (typeof TourOrder)[number] | (typeof exampleTours)[number]

export const isTourKey = (key: string): key is TourKey =>
  [...TourOrder, ...exampleTours].some((known) => known === key)
