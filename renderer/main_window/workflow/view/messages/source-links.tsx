import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { TinyButton } from '#renderer/design-system/tiny'
import { urlLabel } from '../../run-data/index.ts'
import { TextCaption } from '../markdown/text-block.tsx'
import { BrowserSessionLink } from '../results/browser-link.tsx'

const Links = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;

  & > :not(:first-child) {
    min-height: 2rem;
    margin-inline-start: -0.4rem;
  }
`

interface SourceLinksProps {
  urls: readonly string[]
  /** All that the assistant had open with them. Without any they open in the person's own browser. */
  session?: readonly string[]
}

/** Pages of the web that a text names. */
export const SourceLinks = ({ urls, session }: SourceLinksProps) => {
  const { t } = useTranslation()
  if (urls.length === 0) return null
  return (
    <Links>
      <TextCaption>{t('common:aiHistory.trace.sources')}</TextCaption>
      {urls.map((url) =>
        session ? (
          <BrowserSessionLink key={url} variant="link" url={url} urls={session} label={urlLabel(url)} />
        ) : (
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
        ),
      )}
    </Links>
  )
}
