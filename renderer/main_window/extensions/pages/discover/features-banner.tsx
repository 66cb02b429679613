import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { borderRadius } from '#shared/theme'
import { FEATURES_PATH } from '../features/paths.ts'

const Banner = styled.aside`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.75rem 1rem;
  margin-top: 1.75rem;
  padding: 1rem;
  border-radius: ${borderRadius.card};
  background: ${({ theme }) => theme.color.accentCard};
`

const Picture = styled(Icon)`
  color: ${({ theme }) => theme.color.accent};
`

const Texts = styled.div`
  flex: 1 1 14rem;
  min-width: 0;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
`

const Title = styled.strong`
  display: block;
  color: ${({ theme }) => theme.color.text};
  font-size: 0.9375rem;
  font-weight: 600;
`

/** Leads from what others offer to what Norvanta has built in. */
export const FeaturesBanner = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const title = t('common:extensions.discover.coreTitle')
  return (
    <Banner aria-label={title}>
      <Picture name="joystick" size={2} />
      <Texts>
        <Title>{title}</Title>
        {t('common:extensions.discover.coreDescription')}
      </Texts>
      <EasyButton endIcon="forward" onClick={() => void navigate(FEATURES_PATH)}>
        {t('common:extensions.discover.exploreFeatures')}
      </EasyButton>
    </Banner>
  )
}
