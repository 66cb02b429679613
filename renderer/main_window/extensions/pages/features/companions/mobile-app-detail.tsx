import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { DetailSection } from '#renderer/extensions/entries'
import { pageValues } from '#renderer/messaging'
import { borderRadius } from '#shared/theme'
import { Paragraph } from '../parts.ts'
import { OutsideButton } from './outside-button.tsx'
import { QrCode } from './qr-code.tsx'

const Stores = styled.div`
  display: flex;
  flex-wrap: wrap;
  justify-content: center;
  gap: 1rem;
`

const Store = styled.div`
  display: flex;
  flex: 0 1 17rem;
  flex-direction: column;
  align-items: center;
  gap: 0.75rem;
  padding: 1rem;
  border: 1px solid ${({ theme }) => theme.color.border};
  border-radius: ${borderRadius.md};
  text-align: center;
`

const stores = [
  { name: 'ios', page: 'iosAppUrl', icon: 'appStore' },
  { name: 'android', page: 'androidAppUrl', icon: 'googlePlay' },
] as const

/** The app in the shops that have it: a phone reads the code, this computer follows the button. */
export const MobileAppDetail = () => {
  const { t } = useTranslation()
  const { config } = pageValues()
  return (
    <>
      <Paragraph>{t('common:extensions.mobile.detail')}</Paragraph>
      <DetailSection title={t('common:extensions.mobile.scanTitle')}>
        <Stores>
          {stores.map(({ name, page, icon }) => {
            const address = config[page]
            const caption = t(`common:extensions.mobile.${name}`)
            return (
              address && (
                <Store key={name}>
                  <QrCode address={address} label={caption} />
                  <span aria-hidden="true">{caption}</span>
                  <OutsideButton page={page} icon={icon}>
                    {t(`common:extensions.mobile.${name}Action`)}
                  </OutsideButton>
                </Store>
              )
            )
          })}
        </Stores>
      </DetailSection>
    </>
  )
}
