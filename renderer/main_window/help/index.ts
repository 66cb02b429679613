/**
 * What help leads to, and where its articles come from.
 *
 * For others:
 * - `startHelpTour`: begins a tour, from either window
 * - `HelpTargetList`, `HelpTargetButton`: buttons for tours, articles and actions
 * - `useKnowledgeArticles` and its siblings: the articles in the language of the window
 */
export { helpArticlePath, joinListening, startHelpTour } from './help-actions.ts'
export { HelpTargetButton, HelpTargetList } from './help-targets.tsx'
export {
  useKnowledgeArticle,
  useKnowledgeArticles,
  useKnowledgeLocale,
  useKnowledgeSearch,
} from './use-knowledge.ts'
