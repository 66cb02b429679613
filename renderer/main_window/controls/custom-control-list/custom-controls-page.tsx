import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { useDeviceStore } from '#renderer/controls/devices'
import { PageWrapper } from '#renderer/design-system/headings'
import { useRelativeTime, useScrollToQueryParam } from '#renderer/design-system/hooks'
import { ToolbarPage } from '#renderer/design-system/page'
import { RowSheet } from '#renderer/design-system/rows'
import { BodySmall, LightSmall, TitleMedium, TitleXSmall } from '#renderer/design-system/type'
import { type CustomControlGroup, spokenGroups } from '#shared/devices'
import { ConflictIndicatorsList } from './conflict-indicators-list.tsx'
import { CustomControlRow } from './custom-control-row.tsx'
import { ResetCustomControlsDialog } from './reset-custom-controls-dialog.tsx'
import { type ControlConflict, useControlConflicts } from './use-control-conflicts.ts'

const DEVICE_SECTION_ID = 'scrollToDevice'

const Section = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  margin-top: 1.5rem;
`

const Device = styled.section`
  display: flex;
  flex-direction: column;
  gap: 0.5rem;
  margin-top: 0.75rem;
`

const DeviceHeading = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: baseline;
  gap: 0.25rem 0.75rem;
`

interface ControlsProps {
  group: CustomControlGroup
  conflicts: readonly ControlConflict[] | undefined
}

const Controls = ({ group: { deviceId, controls }, conflicts = [] }: ControlsProps) => (
  <>
    <ConflictIndicatorsList data={conflicts} />
    <RowSheet>
      {controls.map((control) => (
        <CustomControlRow key={control.id} control={control} deviceId={deviceId} />
      ))}
    </RowSheet>
  </>
)

/** Whether the device is there, or when it was last heard of. */
const DeviceStatus = ({ deviceId }: { deviceId: string }): ReactNode => {
  const { t } = useTranslation()
  const relativeTime = useRelativeTime()
  const device = useDeviceStore(({ devices }) => devices.find(({ id }) => id === deviceId))
  if (!device) return '-'
  return device.isConnected ? t('common:customControls.running') : relativeTime(device.modifiedDate ?? '')
}

/** The controls that work with every profile, those of Norvanta first. */
export const CustomControlsPage = () => {
  const { t } = useTranslation()
  const groups = useGlobalCustomControlsStore((state) => state.availableCustomControls)
  const { deviceIntersectionMap, globalIntersections } = useControlConflicts()
  useScrollToQueryParam()
  const text = (name: string) => t(`common:customControls.${name}`)
  if (!groups) return null
  const { global, ofDevices } = spokenGroups(groups)
  return (
    <ToolbarPage>
      <PageWrapper title={text('title')} description={text('description')}>
        <ResetCustomControlsDialog />
      </PageWrapper>
      <Section>
        <div>
          <TitleMedium as="h2">{text('globalControls.title')}</TitleMedium>
          <BodySmall>{text('globalControls.description')}</BodySmall>
        </div>
        {global && <Controls group={global} conflicts={globalIntersections} />}
      </Section>
      <Section>
        <div>
          <TitleMedium as="h2" id={DEVICE_SECTION_ID} tabIndex={-1}>
            {text('deviceControls.title')}
          </TitleMedium>
          <BodySmall>{text('deviceControls.description')}</BodySmall>
        </div>
        {ofDevices.toReversed().map((group) => (
          <Device key={group.deviceId}>
            <DeviceHeading>
              <TitleXSmall as="h3">{group.name}</TitleXSmall>
              <LightSmall>
                <DeviceStatus deviceId={group.deviceId} />
              </LightSmall>
            </DeviceHeading>
            <Controls group={group} conflicts={deviceIntersectionMap.get(group.deviceId)} />
          </Device>
        ))}
      </Section>
    </ToolbarPage>
  )
}
