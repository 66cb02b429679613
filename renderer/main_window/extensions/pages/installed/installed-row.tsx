import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled, useTheme } from 'styled-components'
import { OptionStrip } from '#renderer/design-system/fields'
import { PictureFrame, PictureOrIcon } from '#renderer/design-system/icons'
import { MixinTruncate } from '#renderer/design-system/type'
import {
  EntryActions,
  EXTENSION_TYPE_VISUALS,
  entryPath,
  extensionKinds,
  publishedIconUrl,
} from '#renderer/extensions/entries'
import type { GovernanceGate } from '#renderer/extensions/governance'
import { usePublication } from '#renderer/extensions/registry'
import { skillModeFor } from '#renderer/extensions/stores'
import type { ExtensionKind } from '#shared/cloud'
import {
  classifyExtensionProvenance,
  extensionTitle,
  type McpServer,
  type SkillSummary,
} from '#shared/extensions'
import { ownKinds, removeOwn } from '../own/kinds.ts'
import { useLinkAction } from '../sharing/use-sharing-actions.ts'
import { tellFailure } from '../tell-failure.ts'

/** As wide as three actions, so that the modes of all rows stand in one column, whatever else a row has. */
const ACTIONS_WIDTH = '7.75rem'
const GAP = '0.75rem'

const Row = styled.li`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: flex-end;
  gap: 0.25rem ${GAP};
  padding: 0.625rem 0.875rem;
`

const Opener = styled.button`
  display: flex;
  flex: 1 1 15rem;
  align-items: center;
  gap: 0.75rem;
  min-width: 0;
  min-height: 2.75rem;
  padding: 0;
  border: 0;
  background: none;
  color: ${({ theme }) => theme.color.text};
  font: inherit;
  text-align: start;
  cursor: pointer;
`

const Texts = styled.span`
  flex: 1;
  min-width: 0;
  overflow-wrap: anywhere;
`

const Name = styled.strong`
  font-size: 0.875rem;
  font-weight: 600;
`

const Quiet = styled.span`
  color: ${({ theme }) => theme.color.textBodyLight};
  font-size: 0.8125rem;
`

const Description = styled(Quiet)`
  display: block;
  ${MixinTruncate}
`

/** Moves to a line of its own as a whole. */
const Controls = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: flex-end;
  gap: 0.25rem ${GAP};
  max-width: 100%;

  /* A question stands on the next line, and the mode keeps its place. */
  &:has([role='group']) > [role='radiogroup'] {
    margin-inline-end: calc(${ACTIONS_WIDTH} + ${GAP});
  }
`

const Actions = styled.div`
  display: flex;
  justify-content: flex-end;
  min-width: ${ACTIONS_WIDTH};

  &:has(> [role='group']) {
    width: 0;
    min-width: 100%;
  }

  [role='group'] > span {
    text-align: end;
  }
`

interface InstalledExtensionRowProps {
  kind: ExtensionKind
  item: SkillSummary | McpServer
  gate: GovernanceGate
}

/** One skill or connector of the person, on one line. */
export const InstalledExtensionRow = ({ kind, item, gate }: InstalledExtensionRowProps) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const theme = useTheme()
  const nameId = useId()
  const { entry } = usePublication(kind, item)
  const linking = useLinkAction(kind, item)
  const { modeLabelKey, modeOptions, managedOn } = ownKinds[kind]
  const { id, description } = item
  return (
    <Row>
      <Opener
        type="button"
        aria-labelledby={nameId}
        aria-describedby={`${nameId}-more`}
        onClick={() => void navigate(`${kind}/${encodeURIComponent(id)}`)}
      >
        <PictureFrame $size={2.25}>
          <PictureOrIcon
            src={publishedIconUrl(entry, theme.mode)}
            name={EXTENSION_TYPE_VISUALS[extensionKinds[kind].type].icon}
            size={1.25}
          />
        </PictureFrame>
        <Texts>
          <Name id={nameId}>{extensionTitle(item)}</Name>{' '}
          <span id={`${nameId}-more`}>
            <Quiet>{t(`common:extensions.byline.${classifyExtensionProvenance(item)}`)}</Quiet>
            <Description title={description}>{description}</Description>
          </span>
        </Texts>
      </Opener>
      <Controls>
        <OptionStrip
          label={t(modeLabelKey)}
          options={modeOptions(t)}
          value={skillModeFor(item)}
          onChange={(mode) => void gate.setMode(item, mode).catch(tellFailure)}
        />
        <Actions>
          <EntryActions
            actions={[
              ...linking,
              {
                id: 'manage',
                icon: 'edit',
                label: t('common:extensions.installedPage.manage'),
                onClick: () => void navigate(entryPath(kind, managedOn, id)),
              },
            ]}
            onDelete={() => void removeOwn(kind, item).catch(tellFailure)}
          />
        </Actions>
      </Controls>
    </Row>
  )
}
