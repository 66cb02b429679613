import { type ComponentType, createContext, use, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { pageValues } from '#renderer/messaging'
import { LIB_VERSION } from '#shared/build'
import { Button, type ButtonProps } from '../buttons/index.ts'
import { LabelSmall } from '../type/index.ts'

const Footer = styled.footer<{ $transparent: boolean }>`
  width: 100%;
  max-width: 100vw;
  min-height: 3.75rem;
  margin-top: auto;
  padding-inline: 1.5rem;
  background: ${({ theme, $transparent }) => ($transparent ? 'transparent' : theme.color.card)};
`

const FooterRow = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  column-gap: 1.5rem;
  min-height: 3.375rem;

  & + & {
    border-top: 1px solid ${({ theme }) => theme.color.border};
  }
`

const Links = styled.div`
  display: flex;
  flex-wrap: wrap;
  column-gap: 1.5rem;
`

const FooterAction = styled(Button)`
  margin-block: 1rem;
  font-size: 0.875rem;
`

/** In a row of links, icons would only repeat themselves. */
const FooterLink = styled(FooterAction)`
  & > [aria-hidden] {
    display: none;
  }
`

interface LanguageDialogProps {
  open: boolean
  onClose(): void
}

/** The dialog of the language button. Whoever has it provides it, and the button is there. */
export const LanguageDialogContext = createContext<ComponentType<LanguageDialogProps> | null>(null)

const LanguageButton = ({ Dialog }: { Dialog: ComponentType<LanguageDialogProps> }) => {
  const { t } = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <FooterAction $color="text" startIcon="globe" endIcon="expandArrow" onClick={() => setIsOpen(true)}>
        {t('common:localization.titleShort')}
      </FooterAction>
      <Dialog open={isOpen} onClose={() => setIsOpen(false)} />
    </>
  )
}

interface PageFooterProps {
  /** Further links, after the one for help. */
  items?: readonly (Omit<ButtonProps, 'title'> & { title: string })[]
  variant?: 'default' | 'transparent'
}

/** At the bottom of pages without the usual navigation: help, the web site, language and version. */
export const PageFooter = ({ items = [], variant = 'default' }: PageFooterProps) => {
  const { t } = useTranslation()
  const { websiteUrl } = pageValues().config
  const LanguageDialog = use(LanguageDialogContext)
  return (
    <Footer $transparent={variant === 'transparent'}>
      <FooterRow>
        <Links>
          <FooterLink $color="text" href={`${websiteUrl}/support`} target="_blank">
            {t('common:support.title')}
          </FooterLink>
          {items.map(({ title, ...link }) => (
            <FooterLink $color="text" key={title} {...link}>
              {title}
            </FooterLink>
          ))}
        </Links>
        <FooterLink $color="text" href={websiteUrl} target="_blank">
          {new URL(websiteUrl).host}
        </FooterLink>
      </FooterRow>
      <FooterRow>
        <span>{LanguageDialog && <LanguageButton Dialog={LanguageDialog} />}</span>
        <LabelSmall>v{LIB_VERSION}</LabelSmall>
      </FooterRow>
    </Footer>
  )
}
