/** The panel carries these out, and they are nothing without what was said after them. */
export const panelValueControls = [
  'norvanta-click-by-name',
  'norvanta-generate-text',
  'norvanta-rewrite-text',
  'norvanta-summarize-text',
  'norvanta-translate-text',
  'norvanta-automate',
] as const

/** The panel carries these out as they are. What they do is there to see. */
export const quietPanelControls = ['norvanta-stop-generate-text', 'norvanta-paste-background-entry'] as const

/** As above, and the command feed tells that they were heard. */
export const panelControls = [
  'norvanta-open-panel',
  'norvanta-close-panel',
  'norvanta-pause-voice-controls',
  'norvanta-resume-voice-controls',
  'norvanta-start-dictation',
  'norvanta-stop-dictation',
  'norvanta-pause-camera',
  'norvanta-resume-camera',
  'norvanta-update-camera-baseline',
  'norvanta-switch-camera',
] as const

/** The main window carries these out. */
export const mainWindowControls = ['norvanta-start-optimistic-mode', 'norvanta-stop-optimistic-mode'] as const
