/** The pages of the organizations that people belong to, and the one that a link of an invitation opens. */
export { invitationRoutes, organizationRoutes } from './routes.ts'
