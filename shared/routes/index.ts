/**
 * Which pages of the application open from links that somebody else wrote.
 *
 * For others:
 * - `isForMainWindow`: whether the main window has a page for a route
 * - `mayTextLeadTo`: whether a link in a text of others may open a page
 */

export { isForMainWindow, mayTextLeadTo } from './routes.ts'
