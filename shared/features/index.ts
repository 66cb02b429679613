/**
 * Names of the switches that turn features on, as an account keeps them in its preferences. They are
 * compared letter by letter: one of them begins with a capital.
 */
export const EnableHeadMouseMode = 'enableHeadMouseMode'
export const EnableNorvantaPanel = 'enableNorvantaPanel'
export const EnableAutomaticProfileSwitching = 'enableAutomaticProfileSwitching'
export const EnableTextGeneration = 'enableTextGeneration'
export const EnableWizard = 'enableWizard'
export const EnableAiCommands = 'EnableAiCommands'
export const EnableAiDictation = 'enableAiDictation'
export const EnableClickByName = 'enableClickByName'
export const EnableGamepadSupport = 'enableGamepadSupport'
export const EnableMetrics = 'enableMetrics'
export const EnableAiWorkflows = 'enableAiWorkflows'
export const EnableAutomateHttpServer = 'enableAutomateHttpServer'
export const EnableCameraControls = 'enableCameraControls'
export const EnableWorkflowRecording = 'enableWorkflowRecording'

/** On for everybody, in the order in which they are reported. */
export const alwaysOnFeatures = [
  EnableAutomaticProfileSwitching,
  EnableNorvantaPanel,
  EnableHeadMouseMode,
  EnableGamepadSupport,
  EnableTextGeneration,
  EnableWizard,
  EnableAiCommands,
  EnableAiDictation,
  EnableAiWorkflows,
  EnableMetrics,
  EnableClickByName,
  EnableAutomateHttpServer,
] as const

/** On when the account's preferences list them; the preferences show them in this order. */
export const optInFeatures = [
  EnableGamepadSupport,
  EnableCameraControls,
  EnableMetrics,
  EnableWorkflowRecording,
] as const

export type FeatureSwitch = (typeof alwaysOnFeatures)[number] | (typeof optInFeatures)[number]
