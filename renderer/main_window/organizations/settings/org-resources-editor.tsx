import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { FieldName } from '#renderer/design-system/fields'
import { useScrollArea } from '#renderer/design-system/hooks'
import { MarkdownArticle } from '#renderer/design-system/markdown'
import { MarkdownBodyEditor } from '#renderer/design-system/markdown-editor'
import { borderRadius } from '#shared/theme'

/** Below one another where there is little room. */
const Beside = styled.div`
  display: grid;
  grid-template-columns: repeat(auto-fit, minmax(min(18rem, 100%), 1fr));
  gap: 0.75rem;
`

const Preview = styled.div`
  max-height: 26rem;
  /* As high as the empty field beside it. */
  min-height: 11.625rem;
  padding: 0.75rem 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  overflow: auto;
  overflow-wrap: anywhere;

  :is(p, li) {
    font-size: 0.875rem;
  }

  :is(h1, h2, h3) {
    margin-block: 0.5rem;
    font-size: 1rem;
  }
`

interface OrgResourcesEditorProps {
  value: string
  onUpdate(text: string): void
}

/** What helps all members, as it is written and as they will see it. */
export const OrgResourcesEditor = ({ value, onUpdate }: OrgResourcesEditorProps) => {
  const { t } = useTranslation()
  const title = t('common:organization.settings.resources.preview')
  return (
    <Beside>
      <MarkdownBodyEditor label={t('common:resources.title')} value={value} onChange={onUpdate} />
      <div>
        <FieldName as="div">{title}</FieldName>
        <Preview {...useScrollArea<HTMLDivElement>()} role="region" aria-label={title}>
          <MarkdownArticle>{value}</MarkdownArticle>
        </Preview>
      </div>
    </Beside>
  )
}
