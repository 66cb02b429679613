import { useRemote, useRemoteState } from './context.ts'
import { nameOf } from './remote.ts'
import { texts } from './texts.ts'

/** The account's devices; the chosen one gets whatever is sent. */
export const DeviceList = () => {
  const remote = useRemote()
  const devices = useRemoteState((state) => state.devices)
  const chosenId = useRemoteState((state) => state.chosenId)
  const publicProfiles = useRemoteState((state) => state.publicProfiles)
  return (
    <fieldset className="card choices">
      <legend>{texts.devices}</legend>
      {devices.map((device) => {
        const profile =
          device.currentProfile ?? publicProfiles.find(({ id }) => id === device.defaultProfileId) ?? null
        const connection = device.isConnected ? texts.connected : texts.notConnected
        return (
          <label key={device.id} className="choice">
            <input
              type="radio"
              name="device"
              checked={device.id === chosenId}
              onChange={() => remote.choose(device.id)}
            />
            <span className="choice-text">
              <strong>{nameOf(device)}</strong>
              <span className={device.isConnected ? 'state on' : 'state'}>{connection}</span>
              <span className="hint">{profile?.name ?? texts.noProfile}</span>
            </span>
          </label>
        )
      })}
    </fieldset>
  )
}
