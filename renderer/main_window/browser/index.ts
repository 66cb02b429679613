/** The window of Norvanta's own browser: the strip above the web pages, and the page of a new tab. */
export { browserRoutes } from './routes.ts'
