/** App controls that everybody can take, and the ways to new ones. */
export { ProfileWizardPage } from './profile-wizard-page.tsx'
export { PublicProfilesPage } from './public-profiles-page.tsx'
export { useNewProfile } from './use-new-profile.ts'
