import { useRemote, useRemoteState } from '../context.ts'
import { texts } from '../texts.ts'

/** The macros of the device's profile as buttons. */
export const MacroCard = () => {
  const remote = useRemote()
  const device = useRemoteState(({ devices, chosenId }) => devices.find(({ id }) => id === chosenId))
  const publicProfiles = useRemoteState((state) => state.publicProfiles)
  const profile = device?.currentProfile ?? publicProfiles.find(({ id }) => id === device?.defaultProfileId)
  const macros = profile?.configuration.macros ?? []
  return (
    <section className="card" aria-labelledby="macros">
      <h2 id="macros">{texts.macros}</h2>
      {macros.length === 0 && <p className="hint">{texts.noMacros}</p>}
      <ul className="macros">
        {macros.map((macro, index) => (
          <li key={macro.id ?? index}>
            <button type="button" className="second" onClick={() => void remote.sendMacro(macro)}>
              {macro.name || macro.commands[0]}
            </button>
          </li>
        ))}
      </ul>
    </section>
  )
}
