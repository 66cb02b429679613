/** What all pages of the editor stand in. It loads with the first of them. */
export { ProfileLayout } from '#renderer/controls/profile-editor'
export { profileCrumb } from './profile-crumb.ts'
