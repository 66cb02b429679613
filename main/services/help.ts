import { bundledKnowledgeRoot, KnowledgeBaseService, KnowledgeChannel } from '#main/knowledge'
import { buildPlaces } from './build-places.ts'

/** Builds the search in the articles about Norvanta itself. */
export const buildHelpServices = () => {
  const knowledge = new KnowledgeBaseService(bundledKnowledgeRoot(buildPlaces()))
  return { knowledge, knowledgeChannel: new KnowledgeChannel(knowledge) }
}

export type HelpServices = ReturnType<typeof buildHelpServices>
