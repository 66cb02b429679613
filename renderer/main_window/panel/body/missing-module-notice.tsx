import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useAccessibilityStore } from '#renderer/controls/accessibility'
import { Icon } from '#renderer/design-system/icons'
import { MixinTypographyBodyXXSmall } from '#renderer/design-system/type'
import { borderRadius } from '#shared/theme'

const missing = ['typing', 'programs', 'clicking', 'selection', 'profiles'] as const

const Notice = styled.details`
  padding: 0.375rem 0.5rem;
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.banner.warning.background};
  color: ${({ theme }) => theme.banner.warning.text};
  ${MixinTypographyBodyXXSmall}

  ul {
    display: grid;
    gap: 0.125rem;
    margin: 0.25rem 0 0;
    padding-inline-start: 1.25rem;
  }
`

const Summary = styled.summary`
  display: flex;
  align-items: center;
  gap: 0.375rem;
  min-height: 2.5rem;
  margin-block: -0.375rem;
  border-radius: ${borderRadius.sm};
  font-weight: 500;
  list-style: none;
  cursor: pointer;

  &:focus-visible {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 2px;
  }

  & > :last-child {
    margin-inline-start: auto;
  }

  details[open] > & > :last-child {
    rotate: 180deg;
  }
`

/** Says exactly what can't be had while the module that reads other programs isn't installed. */
export const MissingModuleNotice = () => {
  const { t } = useTranslation()
  const isModuleMissing = useAccessibilityStore((state) => state.isModuleMissing)
  if (!isModuleMissing) return null
  return (
    <Notice>
      <Summary>
        <Icon name="warningTriangle" />
        {t('common:accessibilityService.missing.title')}
        <Icon name="expandArrow" />
      </Summary>
      <ul>
        {missing.map((name) => (
          <li key={name}>{t(`common:accessibilityService.missing.${name}`)}</li>
        ))}
      </ul>
    </Notice>
  )
}
