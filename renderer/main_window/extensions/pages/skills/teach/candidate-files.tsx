import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { attachmentDisplayName } from '#renderer/context'
import { EasyButton } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { TinyLabel } from '#renderer/design-system/tiny'
import { DetailSection } from '#renderer/extensions/entries'
import type { SkillDraftReference } from '#shared/extensions'
import { borderRadius } from '#shared/theme'
import { tellFailure } from '../../tell-failure.ts'
import { pickSkillFiles } from '../pick-files.ts'

const List = styled.ul`
  display: grid;
  gap: 0.5rem;
  margin: 0 0 0.5rem;
  padding: 0;
  list-style: none;
`

const Row = styled.li<{ $isIncluded: boolean }>`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;
  padding: 0.5rem 0.5rem 0.5rem 0.875rem;
  border: 1px solid ${({ theme, $isIncluded }) => ($isIncluded ? theme.color.accent : theme.color.border)};
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.card};
  font-size: 0.875rem;

  & > button {
    min-width: 8rem;
  }
`

const Texts = styled.div<{ $isIncluded: boolean }>`
  flex: 1 1 12rem;
  min-width: 0;
  overflow-wrap: anywhere;
  ${({ theme, $isIncluded }) => !$isIncluded && `color: ${theme.color.textBodyLight};`}

  strong {
    margin-inline-end: 0.375rem;
    font-weight: 600;
  }

  small {
    display: block;
    color: ${({ theme }) => theme.color.textBodyLight};
    font-size: 0.8125rem;
  }
`

interface CandidateFilesProps {
  files: readonly SkillDraftReference[]
  /** The ids of those that go with the skill. */
  included: ReadonlySet<string>
  onAdd(files: readonly SkillDraftReference[]): void
  onInclude(included: ReadonlySet<string>): void
}

/** Files of a run, of which the person says what belongs to the skill. */
export const CandidateFiles = ({ files, included, onAdd, onInclude }: CandidateFilesProps) => {
  const { t } = useTranslation()
  const add = async () => {
    const paths = await pickSkillFiles('reference')
    const added = paths
      .filter((path) => files.every(({ sourcePath }) => sourcePath !== path))
      .map((path, index) => ({
        id: `manual-${Date.now()}-${index}`,
        sourcePath: path,
        name: attachmentDisplayName(path),
        kind: 'reference' as const,
        label: t('common:skills.teach.origin.added'),
        rationale: '',
        recommendedInclude: true,
        origin: 'attached' as const,
      }))
    onAdd([...files, ...added])
    onInclude(new Set([...included, ...added.map(({ id }) => id)]))
  }
  const toggle = (id: string) => {
    const others = new Set(included)
    if (!others.delete(id)) others.add(id)
    onInclude(others)
  }
  return (
    <DetailSection
      title={t('common:skills.teach.filesTitle')}
      description={t('common:skills.teach.filesHelp')}
    >
      <List>
        {files.map(({ id, name, sourcePath, origin, rationale }) => {
          const isIncluded = included.has(id)
          return (
            <Row key={id} $isIncluded={isIncluded}>
              <Icon name="fileText" size={1.375} />
              <Texts $isIncluded={isIncluded}>
                <strong id={`${id}-name`} title={sourcePath}>
                  {name}
                </strong>
                <TinyLabel title={t(`common:skills.teach.origin.${origin}`)} variant="primary" />
                {rationale && <small>{rationale}</small>}
              </Texts>
              <EasyButton
                role="switch"
                aria-checked={isIncluded}
                title={t(`common:skills.teach.include.${isIncluded ? 'on' : 'off'}`)}
                aria-describedby={`${id}-name`}
                $color={isIncluded ? 'accent' : 'context'}
                startIcon={isIncluded ? 'check' : 'plus'}
                onClick={() => toggle(id)}
              >
                {t(isIncluded ? 'common:skills.teach.included' : 'common:skills.teach.include.add')}
              </EasyButton>
            </Row>
          )
        })}
      </List>
      <EasyButton startIcon="plus" onClick={() => void add().catch(tellFailure)}>
        {t('common:skills.teach.addFile')}
      </EasyButton>
    </DetailSection>
  )
}
