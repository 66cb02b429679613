export { addNewOrganizationPage } from './new-organization.ts'
export { Organizations } from './organizations.ts'
export { addOrganizationRoutes } from './routes.ts'
export { addOrganizationRulesPage } from './rules-page.ts'
