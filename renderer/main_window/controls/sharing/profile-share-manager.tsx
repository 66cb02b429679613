import { useCallback, useEffect, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled } from 'styled-components'
import { useProfilesStore } from '#renderer/controls/profiles'
import { CardLarge } from '#renderer/design-system/cards'
import { EmptyContent } from '#renderer/design-system/lists'
import { TitleMedium } from '#renderer/design-system/type'
import type { ProfileShare } from '#shared/devices'
import { CreatedLink } from './created-link.tsx'
import { NewLink } from './new-link.tsx'
import { PreviousShares } from './previous-shares.tsx'
import { useCopyChord } from './use-copy-chord.ts'

const Card = styled(CardLarge)`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 1rem;
  margin-block: 0.5rem 1.5rem;
  background: ${({ theme }) => theme.color.card};
`

const Nothing = styled(EmptyContent)`
  margin-top: 0.75rem;
  text-align: start;
`

/** Links with which other people get a copy of the profile. */
export const ProfileShareManager = () => {
  const { t } = useTranslation()
  const { profileId } = useParams()
  const titleId = useId()
  const [link, setLink] = useState('')
  const [shares, setShares] = useState<readonly ProfileShare[]>([])
  /** A link was made that the list doesn't have yet. */
  const [isUnlisted, setIsUnlisted] = useState(false)
  useCopyChord()

  const loadShares = useCallback(async () => {
    const { resultType, data } = await useProfilesStore.getState().getShares(profileId)
    if (resultType !== 'Ok' || !data) return
    setShares(data.filter(({ isDisabled }) => !isDisabled))
    setIsUnlisted(false)
  }, [profileId])
  useEffect(() => void loadShares(), [loadShares])

  const remove = async (id: string) => {
    const { resultType } = await useProfilesStore.getState().deleteShare(id)
    if (resultType === 'Ok') await loadShares()
  }
  const show = (created: string) => {
    setLink(created)
    setIsUnlisted(true)
  }
  return (
    <>
      <Card>{link ? <CreatedLink link={link} /> : <NewLink onCreated={show} />}</Card>
      {(shares.length > 0 || !isUnlisted) && (
        <section aria-labelledby={titleId}>
          <TitleMedium as="h2" id={titleId}>
            {t('common:profileSharing.previous.title')}
          </TitleMedium>
          {shares.length === 0 ? (
            <Nothing>{t('common:profileSharing.previous.empty')}</Nothing>
          ) : (
            <PreviousShares shares={shares} onRemove={remove} />
          )}
        </section>
      )}
    </>
  )
}
