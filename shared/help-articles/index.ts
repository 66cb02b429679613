/** Help articles as every process knows them. */
export type { HelpArticle, HelpArticleSummary, HelpSearchResult, HelpSection } from './records.ts'
export { splitSections } from './split-sections.ts'
