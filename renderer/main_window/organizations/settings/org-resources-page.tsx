import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { MarkdownArticle } from '#renderer/design-system/markdown'
import { useCurrentOrganization } from '#renderer/session'
import { OrgPage } from '../frame/org-page.tsx'

const Rule = styled.hr`
  width: 100%;
  border: 0;
  border-top: 2px solid currentcolor;
`

/** What helps all members: the organization's own text, and that of whoever manages it. */
export const OrgResourcesPage = () => {
  const { t } = useTranslation()
  const { customResourcesMarkdown: own, managedResourcesMarkdown: managed } =
    useCurrentOrganization().currentOrg ?? {}
  return (
    <OrgPage title={t('common:resources.title')}>
      {own && <MarkdownArticle>{own}</MarkdownArticle>}
      {own && managed && <Rule />}
      {managed && <MarkdownArticle>{managed}</MarkdownArticle>}
    </OrgPage>
  )
}
