/** What the system has to allow before Norvanta can control other programs. */
export { macPrivacyPaneNameKey } from './mac-privacy-pane.ts'
export { OpenPrivacySettingsButton } from './open-privacy-settings-button.tsx'
