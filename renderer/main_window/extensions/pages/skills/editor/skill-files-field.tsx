import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { attachmentDisplayName } from '#renderer/context'
import { EasyButton } from '#renderer/design-system/buttons'
import { Icon } from '#renderer/design-system/icons'
import { RowList } from '#renderer/design-system/rows'
import { DetailSection } from '#renderer/extensions/entries'
import { useSkillsStore } from '#renderer/extensions/stores'
import type { SkillFileKind, SkillSummary } from '#shared/extensions'
import { tellFailure } from '../../tell-failure.ts'
import { fileVisuals } from '../file-visuals.ts'
import { pickSkillFiles } from '../pick-files.ts'
import type { SkillDraft } from './draft.ts'

const List = styled(RowList)`
  margin-bottom: 0.5rem;
`

const File = styled.li`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.625rem;
  min-height: 3rem;
  padding: 0.25rem 0.375rem 0.25rem 0.875rem;
  font-size: 0.875rem;

  & > span {
    flex: 1 1 10rem;
    min-width: 0;
    overflow-wrap: anywhere;
  }

  strong {
    font-weight: 500;
  }
`

const Buttons = styled.div`
  display: flex;
  flex-wrap: wrap;
  gap: 0.5rem;
`

const kinds: readonly SkillFileKind[] = ['reference', 'script', 'asset']
interface SkillFilesFieldProps {
  /** The skill as it is stored, whose files can be opened. */
  skill: SkillSummary | undefined
  draft: SkillDraft
  onChange(change: Pick<SkillDraft, 'files'> | Pick<SkillDraft, 'addedFiles'>): void
}

/** The files that go with a skill. They change when it is saved. */
export const SkillFilesField = ({ skill, draft: { files, addedFiles }, onChange }: SkillFilesFieldProps) => {
  const { t } = useTranslation()
  const add = async (kind: SkillFileKind) => {
    const paths = await pickSkillFiles(kind)
    if (paths.length > 0) onChange({ addedFiles: [...addedFiles, ...paths.map((path) => ({ path, kind }))] })
  }
  const row = (key: string, name: string, kind: SkillFileKind, remove: () => void, open?: () => void) => (
    <File key={key}>
      <Icon name={fileVisuals[kind].icon} size={1.25} />
      <span>
        <strong>{name}</strong> · {t(`common:skills.files.kind.${kind}`)}
      </span>
      {open && (
        <EasyButton $color="text" onClick={open}>
          {t('common:skills.files.open')}
        </EasyButton>
      )}
      <EasyButton $color="text" onClick={remove}>
        {t('common:skills.files.remove')}
      </EasyButton>
    </File>
  )
  return (
    <DetailSection title={t('common:skills.files.label')} description={t('common:skills.files.help')}>
      {files.length + addedFiles.length > 0 && (
        <List>
          {files.map((file) =>
            row(
              file.relPath,
              file.name,
              file.kind,
              () => onChange({ files: files.filter((other) => other !== file) }),
              skill &&
                (() => void useSkillsStore.getState().openFile(skill.id, file.relPath).catch(tellFailure)),
            ),
          )}
          {addedFiles.map((file) =>
            row(`${file.kind} ${file.path}`, attachmentDisplayName(file.path), file.kind, () =>
              onChange({ addedFiles: addedFiles.filter((other) => other !== file) }),
            ),
          )}
        </List>
      )}
      <Buttons>
        {kinds.map((kind) => (
          <EasyButton
            key={kind}
            startIcon={fileVisuals[kind].icon}
            onClick={() => void add(kind).catch(tellFailure)}
          >
            {t(`common:skills.files.add.${kind}`)}
          </EasyButton>
        ))}
      </Buttons>
    </DetailSection>
  )
}
