import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate, useSearchParams } from 'react-router'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { LandingBase } from '#renderer/design-system/landing'
import { Note } from '#renderer/design-system/notices'
import { FlexToolbarPageContainer } from '#renderer/design-system/page'
import { BodyLarge, DisplayLarge } from '#renderer/design-system/type'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { useCurrentUserStore, useOrganizationStore } from '#renderer/session'
import type { ApiResult } from '#shared/cloud'

const Page = styled(LandingBase)`
  flex: 1;
`

const Middle = styled.div`
  display: flex;
  flex: 1;
  flex-direction: column;
  align-items: center;
  justify-content: center;
  gap: 1rem;
  max-width: 36rem;
  margin: auto;
  padding: 2rem;
  text-align: center;
  text-wrap: pretty;
`

/** What the cloud says of the invitation itself; everything else has words of ours. */
const reasonOf = ({ resultType, errors: [error] }: ApiResult): string =>
  resultType === 'Invalid' && typeof error === 'string' ? `${error} ` : ''

/** Where the link of an invitation leads: joins the organization, and says how that went. */
export const OrgInviteAcceptPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [query] = useSearchParams()
  const code = query.get('code')
  const { key: visit } = useLocation()
  const accept = useOrganizationStore((state) => state.acceptOrganizationInvite)
  const { currentUser, isEmailVerified } = useCurrentUserStore()
  const [answer, setAnswer] = useState<ApiResult | null>(null)

  /** The code that is being accepted, or was. It works once, and links are easily opened twice. */
  const accepted = useRef<string>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies(visit): whoever follows the link again after a failure is here already
  useEffect(() => {
    if (!code || accepted.current === code) return
    accepted.current = code
    setAnswer(null)
    void accept(code).then((result) => {
      if (accepted.current !== code) return
      if (result.resultType !== 'Ok') accepted.current = null
      setAnswer(result)
    })
  }, [code, accept, visit])

  if (code && !answer) return <LoadingScreen />
  const hasJoined = answer?.resultType === 'Ok'
  const isReady = hasJoined && isEmailVerified
  return (
    <FlexToolbarPageContainer>
      <Page>
        <Middle>
          <DisplayLarge as="h1">
            {t(`common:organization.invite.${hasJoined ? 'acceptSuccess' : 'acceptError'}.title`)}
          </DisplayLarge>
          <BodyLarge>
            {answer && reasonOf(answer)}
            {t(`common:organization.invite.${hasJoined ? 'acceptSuccess' : 'acceptError'}.description`)}
          </BodyLarge>
          {hasJoined && !isEmailVerified && (
            <Note icon="mail">{t('common:account.isEmailVerified.org', { email: currentUser?.email })}</Note>
          )}
          <Button $size="large" onClick={() => void navigate(isReady ? '/org' : '/', { replace: true })}>
            {t(`common:organization.invite.${isReady ? 'acceptSuccess' : 'acceptError'}.action`)}
          </Button>
        </Middle>
      </Page>
    </FlexToolbarPageContainer>
  )
}
