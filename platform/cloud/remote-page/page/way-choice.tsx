import { useRemote, useRemoteState } from './context.ts'
import type { Way } from './remote.ts'
import { texts } from './texts.ts'

const directTexts = { closed: texts.directClosed, opening: texts.directOpening, open: texts.directOpen }

/** Whether messages go through the cloud or straight to the device, and how that connection is. */
export const WayChoice = () => {
  const remote = useRemote()
  const way = useRemoteState((state) => state.way)
  const direct = useRemoteState((state) => state.direct)
  const isHubConnected = useRemoteState((state) => state.isHubConnected)
  const hubText = isHubConnected ? texts.cloudReady : texts.cloudAway
  const choice = (value: Way) => (
    <label className="segment">
      <input type="radio" name="way" checked={way === value} onChange={() => remote.chooseWay(value)} />
      <span>{texts[value]}</span>
    </label>
  )
  return (
    <fieldset className="card">
      <legend>{texts.way}</legend>
      <div className="segments">
        {choice('cloud')}
        {choice('direct')}
      </div>
      <p className="hint" role="status">
        {way === 'cloud' || !isHubConnected ? hubText : directTexts[direct]}
      </p>
      {way === 'direct' && direct === 'closed' && (
        <button type="button" className="second" onClick={() => void remote.connectDirectly()}>
          {texts.retry}
        </button>
      )}
    </fieldset>
  )
}
