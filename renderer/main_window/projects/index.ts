/** Ongoing work of people: its pages in the main window. */
export { projectRoutes } from './routes.ts'
