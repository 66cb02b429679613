import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { styled } from 'styled-components'
import { MixinFocusVisible, MixinLargeTarget } from '../base/mixins.ts'
import { MixinTypographyBodyMedium } from '../type/index.ts'

const Bar = styled.nav`
  position: sticky;
  z-index: 1000;
  top: 0;
  width: 100%;
  background: ${({ theme }) => theme.color.background};
  /* What scrolls away below it has outlines, and ends a little before the words. */
  box-shadow: 0 0 0 0.25rem ${({ theme }) => theme.color.background};
  color: ${({ theme }) => theme.color.textBody};
  ${MixinTypographyBodyMedium}
`

const Trail = styled.ol`
  display: flex;
  flex-wrap: wrap;
  margin: 0;
  padding: 0;
  list-style: none;
`

const Step = styled.li`
  display: flex;
  min-width: 0;
  overflow-wrap: anywhere;

  &:not(:last-child)::after {
    margin-inline: 0.5rem;
    color: ${({ theme }) => theme.color.border};
    /* The text after the slash is for screen readers: none. */
    content: '/' / '';
  }
`

const StepLink = styled(Link)`
  color: ${({ theme }) => theme.color.link};
  ${MixinFocusVisible}
  ${MixinLargeTarget}

  &&:is(:hover, :focus) {
    text-decoration: underline;
  }
`

export interface BreadcrumbItem {
  href: string
  label: string
}

/** Where the page belongs, from the outermost page to this one. */
export const Breadcrumbs = ({ items }: { items: readonly BreadcrumbItem[] }) => {
  const { t } = useTranslation()
  return (
    <Bar aria-label={t('common:navigation.breadcrumb')}>
      <Trail>
        {items.map(({ href, label }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a step is its place on the way
          <Step key={index}>
            {index < items.length - 1 ? (
              <StepLink to={href} viewTransition>
                {label}
              </StepLink>
            ) : (
              <span aria-current="page">{label}</span>
            )}
          </Step>
        ))}
      </Trail>
    </Bar>
  )
}
