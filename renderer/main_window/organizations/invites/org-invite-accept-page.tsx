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
import { withDetail } from '#shared/localization'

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
  resultType === 'Invalid' && typeof error === 'string' ? error : ''

/** Accepts an invitation, and says how that went. Without a code there is none. */
const Invitation = ({ code }: { code: string }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { key: visit } = useLocation()
  const { memberships, isInitialized, acceptOrganizationInvite: accept } = useOrganizationStore()
  /** Null when nobody knew yet where the person belongs. */
  const [before] = useState(isInitialized ? memberships : null)
  const { currentUser, isEmailVerified } = useCurrentUserStore()
  const [answer, setAnswer] = useState<ApiResult | null>(null)
  /** It is being accepted, or was. That works once, and links are easily opened twice. */
  const isAccepted = useRef(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies(visit): whoever follows the link again after a failure is here already
  useEffect(() => {
    if (!code || isAccepted.current) return
    isAccepted.current = true
    setAnswer(null)
    void accept(code).then((result) => {
      isAccepted.current = result.resultType === 'Ok'
      setAnswer(result)
    })
  }, [code, accept, visit])

  if (code && !answer) return <LoadingScreen />
  // The cloud may have taken them in although its answer got lost.
  const isNew = before !== null && memberships.some(({ id }) => !before.some((one) => one.id === id))
  const hasJoined = answer?.resultType === 'Ok' || isNew
  const isReady = hasJoined && isEmailVerified
  return (
    <FlexToolbarPageContainer>
      <Page>
        <Middle>
          <DisplayLarge as="h1">
            {t(`common:organization.invite.${hasJoined ? 'acceptSuccess' : 'acceptError'}.title`)}
          </DisplayLarge>
          <BodyLarge>
            {withDetail(
              t(`common:organization.invite.${hasJoined ? 'acceptSuccess' : 'acceptError'}.description`),
              answer && !hasJoined ? reasonOf(answer) : '',
            )}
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

/** Where the link of an invitation leads: joins the organization. */
export const OrgInviteAcceptPage = () => {
  const [query] = useSearchParams()
  const code = query.get('code') ?? ''
  return <Invitation key={code} code={code} />
}
