import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled } from 'styled-components'
import { EmptyState } from '#renderer/design-system/cards'
import { PageWrapper, Section } from '#renderer/design-system/headings'
import { WorkflowMarkdownContent } from '#renderer/design-system/markdown'
import { useBreadcrumbs } from '#renderer/design-system/navigation'
import { ToolbarPage } from '#renderer/design-system/page'
import { TinyLabel } from '#renderer/design-system/tiny'
import { HelpTargetList, useKnowledgeArticle, useKnowledgeLocale } from '#renderer/help'
import { WorkflowMarkdownView } from '#renderer/workflow/view'
import { type HelpArticle, splitSections } from '#shared/help-articles'
import { getLanguageOnly } from '#shared/localization'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  max-width: 44rem;
`

const ArticleBody = ({ article }: { article: HelpArticle }) => {
  const { t } = useTranslation()
  const isTranslated = getLanguageOnly(article.locale) === getLanguageOnly(useKnowledgeLocale())
  return (
    <Column>
      {!isTranslated && (
        <div>
          <TinyLabel
            icon="translate"
            title={t('common:knowledge.article.englishOnly')}
            tooltip={t('common:knowledge.article.notTranslated')}
          />
        </div>
      )}
      <HelpTargetList article={article} />
      {splitSections(article.body).map(({ heading, text }) => {
        const content = (
          <WorkflowMarkdownContent key="intro">
            <WorkflowMarkdownView content={text} />
          </WorkflowMarkdownContent>
        )
        if (!heading) return content
        return (
          <Section key={heading} title={heading}>
            {content}
          </Section>
        )
      })}
    </Column>
  )
}

/** One article of the help center: what it offers to do, and then what there is to read. */
export const HelpArticlePage = () => {
  const { t } = useTranslation()
  const { articleId } = useParams()
  const { article, loading } = useKnowledgeArticle(articleId)
  const { items } = useBreadcrumbs()
  const title = article?.title ?? t('common:knowledge.title')
  return (
    <ToolbarPage>
      <PageWrapper
        items={items.with(-1, { label: title, href: '' })}
        title={title}
        description={article?.summary}
      />
      {article && <ArticleBody article={article} />}
      {!article && !loading && (
        <EmptyState icon="fileText" iconSize={56} description={t('common:knowledge.article.notFound')} />
      )}
    </ToolbarPage>
  )
}
