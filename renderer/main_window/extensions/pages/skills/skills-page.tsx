import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Outlet, useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { Button, EasyButton } from '#renderer/design-system/buttons'
import { EmptyState } from '#renderer/design-system/cards'
import { SearchInput } from '#renderer/design-system/search'
import { LoadingScreen } from '#renderer/design-system/waiting'
import { EntryCards } from '#renderer/extensions/entries'
import { useSkillsStore } from '#renderer/extensions/stores'
import { publish } from '#shared/events'
import type { SkillSummary } from '#shared/extensions'
import { NEW_SKILL_PATH } from './paths.ts'
import { SkillCard } from './skill-card.tsx'

const Bar = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.75rem;
  margin-block: 0.25rem 1rem;
`

const Intro = styled.p`
  flex: 1 1 18rem;
  margin: 0;
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
  text-wrap: pretty;
`

const Buttons = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

const matches = (search: string) => {
  const words = search.toLowerCase().split(/\s+/)
  return ({ name, description, keywords = [] }: SkillSummary) => {
    const text = [name, description, ...keywords].join(' ').toLowerCase()
    return words.every((word) => text.includes(word))
  }
}

const WaysToBegin = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const importSkill = async (kind: 'folder' | 'zip') => {
    try {
      const skill = await useSkillsStore.getState().importSkill(kind)
      if (skill) publish('alertSuccess', { message: t('common:skills.imported', { name: skill.name }) })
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
      <Button startIcon="plus" iconSize={1.125} onClick={() => void navigate(NEW_SKILL_PATH)}>
        {t('common:skills.create')}
      </Button>
    </Buttons>
  )
}

/** The skills that the person has taught the assistant. What is opened or edited stands above them. */
export const SkillsPage = () => {
  const { t } = useTranslation()
  const { skills, isLoaded } = useSkillsStore()
  const [search, setSearch] = useState('')
  const found = skills.filter(matches(search))
  if (!isLoaded) return <LoadingScreen />
  return (
    <>
      {skills.length === 0 ? (
        <EmptyState
          as="h2"
          icon="fileText"
          iconSize={56}
          title={t('common:skills.emptyTitle')}
          description={t('common:skills.intro')}
        >
          <WaysToBegin />
        </EmptyState>
      ) : (
        <>
          <SearchInput
            placeholder={t('common:skills.searchPlaceholder')}
            value={search}
            onChange={({ target }) => setSearch(target.value)}
            onClear={() => setSearch('')}
          />
          <Bar>
            <Intro>{t('common:skills.intro')}</Intro>
            <WaysToBegin />
          </Bar>
          {found.length > 0 ? (
            <EntryCards>
              {found.map((skill) => (
                <SkillCard key={skill.id} skill={skill} />
              ))}
            </EntryCards>
          ) : (
            <EmptyState as="p" icon="search" iconSize={48} title={t('common:noResultsSearch')} />
          )}
        </>
      )}
      <Outlet />
    </>
  )
}
