import { type ReactNode, useEffect, useState } from 'react'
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
import type { ApiResult, InvitingOrganization } from '#shared/cloud'
import { cutShort, inOneLine } from '#shared/lib'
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
  overflow-wrap: anywhere;
`

const Abilities = styled.ul`
  display: grid;
  gap: 0.5rem;
  margin: 0;
  padding-inline-start: 1.25rem;
  text-align: start;
`

const Answer = ({ title, children }: { title: string; children: ReactNode }) => (
  <FlexToolbarPageContainer>
    <Page>
      <Middle>
        <DisplayLarge as="h1">{title}</DisplayLarge>
        {children}
      </Middle>
    </Page>
  </FlexToolbarPageContainer>
)

/** Leads on, and not back here. */
const useLeave = () => {
  const navigate = useNavigate()
  return (route: string) => () => void navigate(route, { replace: true })
}

/** An organization may be called anything: a whole text in its name isn't ours to read out. */
const LONGEST_NAME = 60
const shownName = (name: string): string => cutShort(inOneLine(name), LONGEST_NAME)

interface QuestionProps {
  organization: InvitingOrganization
  isJoining: boolean
  onJoin(): void
}

/** Whoever joins lets others change how their computer obeys them, so they hear of it first. */
const Question = ({ organization: { name, senderEmail }, isJoining, onJoin }: QuestionProps) => {
  const { t } = useTranslation()
  const leaveTo = useLeave()
  const text = (key: string) =>
    t(`common:organization.invite.question.${key}`, { name: shownName(name), email: senderEmail })
  return (
    <Answer title={text('title')}>
      <BodyLarge>{text(senderEmail ? 'sender' : 'name')}</BodyLarge>
      <BodyLarge>{text('description')}</BodyLarge>
      <Abilities>
        {['controls', 'programs', 'extensions'].map((ability) => (
          <BodyLarge as="li" key={ability}>
            {text(ability)}
          </BodyLarge>
        ))}
      </Abilities>
      <BodyLarge>{text('leave')}</BodyLarge>
      <Button $size="large" disabled={isJoining} onClick={onJoin}>
        {text('join')}
      </Button>
      <Button $size="large" $color="context" disabled={isJoining} onClick={leaveTo('/')}>
        {text('decline')}
      </Button>
    </Answer>
  )
}

const Welcome = ({ name }: InvitingOrganization) => {
  const { t } = useTranslation()
  const leaveTo = useLeave()
  const { currentUser, isEmailVerified } = useCurrentUserStore()
  return (
    <Answer title={t('common:organization.invite.acceptSuccess.title')}>
      <BodyLarge>
        {t('common:organization.invite.acceptSuccess.description', { name: shownName(name) })}
      </BodyLarge>
      {!isEmailVerified && (
        <Note icon="mail">{t('common:account.isEmailVerified.org', { email: currentUser?.email })}</Note>
      )}
      <Button $size="large" onClick={leaveTo(isEmailVerified ? '/org' : '/')}>
        {t(`common:organization.invite.${isEmailVerified ? 'acceptSuccess' : 'acceptError'}.action`)}
      </Button>
    </Answer>
  )
}

/** The cloud's words about the invitation itself; everything else has words of ours. */
const reasonOf = (result: ApiResult | null): string => {
  const [error] = result?.errors ?? []
  return result?.resultType === 'Invalid' && typeof error === 'string' ? error : ''
}

/** Without a code, or when the cloud refuses. */
const Failure = ({ result }: { result: ApiResult | null }) => {
  const { t } = useTranslation()
  const leaveTo = useLeave()
  return (
    <Answer title={t('common:organization.invite.acceptError.title')}>
      <BodyLarge>
        {withDetail(t('common:organization.invite.acceptError.description'), reasonOf(result))}
      </BodyLarge>
      <Button $size="large" onClick={leaveTo('/')}>
        {t('common:organization.invite.acceptError.action')}
      </Button>
    </Answer>
  )
}

/** Asks whether somebody wants to join, and says how that went. */
const Invitation = ({ code }: { code: string }) => {
  const { key: visit } = useLocation()
  const { memberships, getInvitingOrganization, acceptOrganizationInvite } = useOrganizationStore()
  const [organization, setOrganization] = useState<InvitingOrganization | null>(null)
  const [refusal, setRefusal] = useState<ApiResult | null>(null)
  const [isJoining, setIsJoining] = useState(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies(visit): whoever follows the link again after a failure is here already
  useEffect(() => {
    let isLatest = true
    setRefusal(null)
    void getInvitingOrganization(code).then((result) => {
      if (!isLatest) return
      if (result.resultType === 'Ok' && result.data) setOrganization(result.data)
      else setRefusal(result)
    })
    return () => {
      isLatest = false
    }
  }, [code, getInvitingOrganization, visit])

  const join = async () => {
    setIsJoining(true)
    const result = await acceptOrganizationInvite(code)
    setIsJoining(false)
    if (result.resultType !== 'Ok') setRefusal(result)
  }

  // Also when the answer got lost, or they joined on another device.
  if (organization && memberships.some(({ organizationId }) => organizationId === organization.id))
    return <Welcome {...organization} />
  if (refusal) return <Failure result={refusal} />
  if (!organization) return <LoadingScreen />
  return <Question organization={organization} isJoining={isJoining} onJoin={() => void join()} />
}

/** Where the link of an invitation leads. */
export const OrgInviteAcceptPage = () => {
  const [query] = useSearchParams()
  const code = query.get('code')
  return code ? <Invitation key={code} code={code} /> : <Failure result={null} />
}
