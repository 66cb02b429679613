import type { ReactNode } from 'react'
import { Trans, useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { PageWrapper } from '#renderer/design-system/headings'
import { BodySmall, LabelXSmall } from '#renderer/design-system/type'
import { sendFromRenderer } from '#renderer/messaging'
import { borderRadius } from '#shared/theme'
import { DeviceSwapMenu } from './device-swap-menu.tsx'

const Titles = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 0.25rem;
  width: 100%;
  min-width: 0;
`

const Badge = styled(LabelXSmall)<{ $isRemote: boolean }>`
  display: inline-flex;
  align-items: center;
  gap: 0.375rem;
  padding: 0.125rem 0.625rem;
  border-radius: ${borderRadius.pill};
  background: ${({ theme, $isRemote }) => ($isRemote ? theme.color.remoteDevice : theme.color.accent)};
  color: ${({ theme, $isRemote }) => ($isRemote ? theme.color.remoteDeviceText : theme.color.background)};

  &::before {
    width: 0.375rem;
    height: 0.375rem;
    border-radius: ${borderRadius.round};
    background: currentcolor;
    content: '';
  }
`

const Subtitle = styled(BodySmall)`
  color: ${({ theme }) => theme.color.textBody};
  text-wrap: pretty;
`

/** Where people may write whatever they like. */
const ChatLink = ({ children }: { children?: ReactNode }) => (
  <Button $color="text" onClick={() => sendFromRenderer('panel-launch', { mode: 'auto' })}>
    {children}
  </Button>
)

/** Which device Norvanta works for, and whether that is this computer. */
export const HomeHeader = ({ isRemote }: { isRemote: boolean }) => {
  const { t } = useTranslation()
  return (
    <div id="home">
      <PageWrapper
        items={[]}
        title={
          <Titles>
            <Badge $isRemote={isRemote}>
              {t(isRemote ? 'common:workspace.badgeRemote' : 'common:workspace.badge')}
            </Badge>
            <DeviceSwapMenu />
            <Subtitle>
              {isRemote ? (
                t('common:workspace.subtitleRemote')
              ) : (
                <Trans i18nKey="common:workspace.subtitle" components={{ chat: <ChatLink /> }} />
              )}
            </Subtitle>
          </Titles>
        }
      />
    </div>
  )
}
