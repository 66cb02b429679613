/** What leads around: the bar above a page, the way to it, tabs, and the footer of landing pages. */
export { type BreadcrumbItem, Breadcrumbs } from './breadcrumbs.tsx'
export { LanguageDialogContext, PageFooter } from './page-footer.tsx'
export { PageToolbarWithBack } from './page-toolbar-with-back.tsx'
export { PanelTabs, tabKeyTargets } from './panel-tabs/panel-tabs.tsx'
export {
  type CrumbName,
  type RouteHandle,
  useBreadcrumbs,
} from './use-breadcrumbs.ts'
