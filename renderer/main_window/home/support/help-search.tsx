import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { usePageDisclosure } from '#renderer/design-system/hooks'
import { ActionRow, RowSheet } from '#renderer/design-system/rows'
import { SearchInput } from '#renderer/design-system/search'
import { LightSmall } from '#renderer/design-system/type'
import { helpArticlePath, useKnowledgeArticles, useKnowledgeSearch } from '#renderer/help'
import { getRoute, useVisitState } from '#renderer/navigation'
import { MoreButton } from './more-button.tsx'

const Column = styled.search`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
`

/** Finds articles for a question, or shows all of them. */
export const HelpSearch = () => {
  const { t } = useTranslation()
  const [text, setText] = useVisitState('search', '')
  const articles = useKnowledgeArticles() ?? []
  const search = useKnowledgeSearch(text)
  const { isOpen, id, toggle } = usePageDisclosure('all articles')
  const isSearching = text.trim() !== ''
  const all = isOpen ? articles : []
  const shown = isSearching ? (search?.results.map(({ article }) => article) ?? []) : all
  return (
    <Column>
      <SearchInput
        label={t('common:knowledge.search.label')}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onClear={() => setText('')}
      />
      <LightSmall role="status">
        {!isSearching && t('common:knowledge.search.hint')}
        {search &&
          (search.results.length > 0
            ? t('common:knowledge.resultCount', { count: search.results.length })
            : t('common:knowledge.search.nothing', { query: search.query }))}
      </LightSmall>
      {!isSearching && articles.length > 0 && (
        <MoreButton {...toggle} isOpen={isOpen}>
          {t(isOpen ? 'common:knowledge.search.hide' : 'common:knowledge.search.browse')}
        </MoreButton>
      )}
      {shown.length > 0 && (
        <RowSheet id={id}>
          {shown.map((article) => (
            <ActionRow
              key={article.id}
              variant="small"
              startIcon="fileText"
              iconSize={24}
              title={article.title}
              description={article.summary}
              href={getRoute(helpArticlePath(article.id))}
            />
          ))}
        </RowSheet>
      )}
    </Column>
  )
}
