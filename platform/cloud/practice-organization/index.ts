export { addJoiningPage } from './joining-page.ts'
export { PracticeOrganization } from './practice-organization.ts'
