import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { TinyButton } from '#renderer/design-system/tiny'
import { urlLabel } from '../../run-data/index.ts'
import { TextCaption } from '../markdown/text-block.tsx'

const Links = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;

  a {
    min-height: 2rem;
    margin-inline-start: -0.4rem;
  }
`

/** Pages of the web, each in the person's own browser. */
export const SourceLinks = ({ urls }: { urls: readonly string[] }) => {
  const { t } = useTranslation()
  if (urls.length === 0) return null
  return (
    <Links>
      <TextCaption>{t('common:aiHistory.trace.sources')}</TextCaption>
      {urls.map((url) => (
        <TinyButton
          key={url}
          icon="externalLink"
          iconSize={12}
          variant="underline_text"
          title={urlLabel(url)}
          tooltip={url}
          href={url}
          target="_blank"
        />
      ))}
    </Links>
  )
}
