import { use } from 'react'
import { styled } from 'styled-components'
import { useGlobalCustomControlsStore } from '#renderer/controls'
import {
  ConflictIndicatorsList,
  CustomControlRow,
  ResetCustomControlsDialog,
  useControlConflicts,
} from '#renderer/controls/custom-control-list'
import { RowSheet } from '#renderer/design-system/rows'
import { useDeviceSettingsStore } from '#renderer/settings'
import { type CustomControl, type CustomControlGroup, spokenGroups } from '#shared/devices'
import type { SettingsSubject } from '../registry.ts'
import { SearchQueryContext } from '../search-query.ts'

/** Within the frame that every group of settings has. */
const Rows = styled(RowSheet)`
  border: 0;
`

const Above = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 0.75rem;
  padding: 0.75rem;
  border-bottom: 1px solid ${({ theme }) => theme.color.border};

  &:empty {
    display: none;
  }

  & > div {
    width: 100%;
  }
`

const groups = () => spokenGroups(useGlobalCustomControlsStore.getState().availableCustomControls)
const globalGroup = () => groups().global
const groupOfDevice = (id: string | null) => groups().ofDevices.find(({ deviceId }) => deviceId === id)

const controlMatchesQuery = (control: CustomControl, query: string): boolean => {
  // Whoever is about to write another word has a blank at the end.
  const wanted = query.trim().toLowerCase()
  return [
    control.name,
    control.description ?? '',
    ...control.commands,
    ...(control.defaultCommands ?? []),
  ].some((text) => text.toLowerCase().includes(wanted))
}
const isIn = (group: CustomControlGroup | undefined, query: string): boolean =>
  group?.controls.some((control) => controlMatchesQuery(control, query)) ?? false

/** Those that a search has found; all of them when it was about the group. */
const ControlRows = ({ group }: { group: CustomControlGroup }) => {
  const query = use(SearchQueryContext)
  const hasFound = isIn(group, query)
  return (
    <Rows>
      {group.controls
        .filter((control) => !hasFound || controlMatchesQuery(control, query))
        .map((control) => (
          <CustomControlRow key={control.id} control={control} deviceId={group.deviceId} />
        ))}
    </Rows>
  )
}

const GlobalControlsSetting = () => {
  useGlobalCustomControlsStore((state) => state.availableCustomControls)
  const { globalIntersections } = useControlConflicts()
  const group = globalGroup()
  return (
    <>
      <Above>
        <ResetCustomControlsDialog />
        <ConflictIndicatorsList data={globalIntersections} />
      </Above>
      {group && <ControlRows group={group} />}
    </>
  )
}

const DeviceControlsSetting = () => {
  useGlobalCustomControlsStore((state) => state.availableCustomControls)
  const selectedId = useDeviceSettingsStore((state) => state.selectedDeviceId)
  const { deviceIntersectionMap } = useControlConflicts()
  const group = groupOfDevice(selectedId)
  if (!group) return null
  return (
    <>
      <Above>
        <ConflictIndicatorsList data={deviceIntersectionMap.get(group.deviceId) ?? []} />
      </Above>
      <ControlRows group={group} />
    </>
  )
}

/** What people say for the controls that work with every profile. */
export const customControls: SettingsSubject = {
  settings: [
    {
      id: 'deviceControls',
      section: 'device',
      subSection: 'deviceControls',
      store: 'device',
      path: '',
      labelKey: 'common:customControls.deviceControls.title',
      isFor: ({ id }) => groupOfDevice(id) !== undefined,
      isFound: (query) => isIn(groupOfDevice(useDeviceSettingsStore.getState().selectedDeviceId), query),
    },
    {
      id: 'globalControls',
      section: 'globalControls',
      store: 'local',
      path: '',
      labelKey: 'common:customControls.globalControls.title',
      isFound: (query) => isIn(globalGroup(), query),
    },
  ],
  widgets: { deviceControls: DeviceControlsSetting, globalControls: GlobalControlsSetting },
  subSections: {
    deviceControls: {
      labelKey: 'common:customControls.deviceControls.title',
      descriptionKey: 'common:customControls.deviceControls.description',
    },
  },
}
