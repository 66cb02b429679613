import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { Button, EasyButton } from '#renderer/design-system/buttons'
import { entryPath, newEntryPath, useReviewStatusNotifications } from '#renderer/extensions/entries'
import { GovernanceBlockedDialog, useSkillGovernanceGate } from '#renderer/extensions/governance'
import { useAgentSkillsRemoteStore, useSkillRegistrySync } from '#renderer/extensions/registry'
import { useSkillsStore } from '#renderer/extensions/stores'
import { useTeaching } from '#renderer/extensions/teaching'
import { publish } from '#shared/events'
import { MAX_SKILL_DESCRIPTION_LENGTH, MAX_SKILL_NAME_LENGTH } from '#shared/extensions'
import { EntriesPage } from '../entries-page.tsx'
import { ownKinds } from '../own/kinds.ts'
import { RegistryOffers } from '../registry-offers.tsx'
import { SkillCard } from './skill-card.tsx'
import { TaughtSkill } from './teach/taught-skill.tsx'

const Buttons = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

const openPath = (id: string) => entryPath('skill', 'open', id)
const limits = { nameLength: MAX_SKILL_NAME_LENGTH, descriptionLength: MAX_SKILL_DESCRIPTION_LENGTH }

const WaysToBegin = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { teach, question } = useTeaching()
  const gate = useSkillGovernanceGate()
  const record = () => {
    if (gate.requirePersonal()) teach()
  }
  const importSkill = async (kind: 'folder' | 'zip') => {
    try {
      const skill = await useSkillsStore.getState().importSkill(kind)
      if (skill && 'problem' in skill)
        publish('alertError', { message: t(`common:skills.importProblem.${skill.problem}`, limits) })
      // Its page tells why it is switched off at once.
      else if (skill && !gate.governance.canAccessInstalled(skill)) void navigate(openPath(skill.id))
      else if (skill) publish('alertSuccess', { message: t('common:skills.imported', { name: skill.name }) })
    } catch (error) {
      console.error('A skill could not be imported:', error)
      publish('alertError', { message: t('common:skills.importError') })
    }
  }
  return (
    <Buttons>
      <EasyButton startIcon="folder" onClick={() => void importSkill('folder')}>
        {t('common:skills.importFolder')}
      </EasyButton>
      <EasyButton startIcon="files" onClick={() => void importSkill('zip')}>
        {t('common:skills.importZip')}
      </EasyButton>
      <EasyButton startIcon="recordWorkflow" onClick={record}>
        {t('common:skills.createRecord')}
      </EasyButton>
      <Button startIcon="plus" iconSize={1.125} onClick={() => void navigate(newEntryPath('skill'))}>
        {t('common:skills.create')}
      </Button>
      {question}
      <GovernanceBlockedDialog gate={gate} extensionType="skill" />
    </Buttons>
  )
}

/** The skills that the person has taught the assistant. */
export const SkillsPage = () => {
  const { t } = useTranslation()
  const { skills, isLoaded } = useSkillsStore()
  const registry = useAgentSkillsRemoteStore()
  useSkillRegistrySync()
  useReviewStatusNotifications(registry.mine, 'skill')
  return (
    <>
      <EntriesPage
        entries={skills}
        isLoaded={isLoaded}
        textsOf={ownKinds.skill.textsOf}
        searchPlaceholder={t('common:skills.searchPlaceholder')}
        intro={t('common:skills.intro')}
        empty={{ icon: 'fileText', title: t('common:skills.emptyTitle') }}
        adding={<WaysToBegin />}
        card={(skill) => <SkillCard key={skill.id} skill={skill} />}
        offers={(search, isNothingElseFound) => (
          <RegistryOffers
            kind="skill"
            installed={skills}
            registry={registry}
            found={registry.publicSkills}
            search={search}
            isNothingElseFound={isNothingElseFound}
            pathOf={openPath}
          />
        )}
      />
      {isLoaded && <TaughtSkill />}
    </>
  )
}
