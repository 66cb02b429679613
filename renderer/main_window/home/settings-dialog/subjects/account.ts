import { AccountPage } from '../../account/account-page.tsx'
import type { SectionPart } from '../registry.ts'

export const account: SectionPart = {
  section: 'account',
  searchKeys: [
    'common:account.usernameLabel',
    'common:account.emailLabel',
    'common:account.password.title',
    'common:account.communication.optIn',
    'common:account.userPreferences.title',
    'common:account.userPreferences.warningOptOut',
    'common:account.userPreferences.enableGamepadSupport',
    'common:account.userPreferences.enableCameraControls',
    'common:account.userPreferences.enableMetrics',
    'common:account.userPreferences.enableWorkflowRecording',
    'common:account.delete.title',
  ],
  Component: AccountPage,
}
