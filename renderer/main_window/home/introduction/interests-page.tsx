import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { RadioCardGroup } from '#renderer/design-system/fields'
import { BodyLarge, BodySmall } from '#renderer/design-system/type'
import { INTERESTS } from '#renderer/interests'
import { selectInterests, useCurrentUserStore } from '#renderer/session'
import { IntroductionFrame } from './introduction-frame.tsx'

/** Nine choices without a hole, in sight at once in the usual window. */
const Cards = styled.div`
  & div:has(> button) {
    grid-template-columns: repeat(auto-fit, minmax(min(250px, 100%), 1fr));
    gap: 0.75rem;
    margin-top: 0;
  }
`

/** Somebody says what they use their computer for. */
export const InterestsPage = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const known = useCurrentUserStore(selectInterests)
  const [chosen, setChosen] = useState(known)
  const save = () => {
    void useCurrentUserStore.getState().completeIntroduction([...chosen])
    void navigate('/my-capabilities')
  }
  return (
    <IntroductionFrame
      isWide
      title={t('usecases:interests.title')}
      back={{ to: '/introduction', label: t('usecases:introduction.back') }}
      nextLabel={
        chosen.length > 0 ? t('usecases:interests.action', { count: chosen.length }) : t('common:continue')
      }
      onNext={save}
    >
      <div>
        <BodyLarge>{t('usecases:interests.description')}</BodyLarge>
        <BodySmall>{t('usecases:interests.note')}</BodySmall>
      </div>
      <Cards>
        <RadioCardGroup
          multiSelect
          selectedIds={chosen}
          onSelectionChange={(ids) => setChosen(INTERESTS.flatMap(({ id }) => (ids.includes(id) ? id : [])))}
          options={INTERESTS.map(({ id, icon, labelKey }) => ({
            id,
            icon,
            label: t(labelKey),
            description: t(`usecases:interests.${id}.description`),
            iconSize: 28,
          }))}
        />
      </Cards>
    </IntroductionFrame>
  )
}
