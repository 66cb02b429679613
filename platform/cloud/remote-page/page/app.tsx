import { useEffect, useState } from 'react'
import { ActivityList } from './activity-list.tsx'
import { CommandCard } from './cards/command-card.tsx'
import { ControlCard } from './cards/control-card.tsx'
import { MacroCard } from './cards/macro-card.tsx'
import { ProfileCard } from './cards/profile-card.tsx'
import { TextCard } from './cards/text-card.tsx'
import { WorkflowCard } from './cards/workflow-card.tsx'
import { RemoteContext, useRemoteState } from './context.ts'
import { DeviceList } from './device-list.tsx'
import { GamePage } from './game/game-page.tsx'
import { isGame, pageTexts } from './opened-page.ts'
import { Remote } from './remote.ts'
import { Session } from './session.ts'
import { texts } from './texts.ts'
import { WayChoice } from './way-choice.tsx'

type Stage = 'loading' | 'signed-out' | 'failed' | 'signed-in'

export const App = () => {
  const [session] = useState(() => new Session())
  const [stage, setStage] = useState<Stage>('loading')
  useEffect(() => {
    void session.resume().then(setStage)
  }, [session])

  const isSignedIn = stage === 'signed-in'
  return (
    <>
      <header className="top">
        <svg className="mark" viewBox="0 0 500 500" aria-hidden="true">
          <path d="M124 402V250C124 118 250 130 250 250S376 382 376 250V214" />
          <circle cx="376" cy="92" r="50" />
        </svg>
        <div className="titles">
          <h1>{pageTexts.title}</h1>
          <p>{pageTexts.intro}</p>
        </div>
        {isSignedIn && (
          <button type="button" className="quiet" onClick={() => session.signOut()}>
            {texts.signOut}
          </button>
        )}
      </header>
      {isSignedIn ? (
        isGame ? (
          <GamePage session={session} />
        ) : (
          <RemotePage session={session} />
        )
      ) : (
        <main className="gate">
          {stage === 'loading' ? (
            <p role="status">{texts.loading}</p>
          ) : (
            <section className="card">
              {stage === 'failed' && (
                <p className="error" role="alert">
                  {texts.signInFailed}
                </p>
              )}
              <p>{texts.signInHint}</p>
              <button type="button" onClick={() => session.signIn()}>
                {texts.signIn}
              </button>
            </section>
          )}
        </main>
      )}
    </>
  )
}

/** From here people steer their computers. */
const RemotePage = ({ session }: { readonly session: Session }) => {
  const [remote] = useState(() => new Remote(session))
  useEffect(() => remote.start(), [remote])
  return (
    <RemoteContext value={remote}>
      <Desk />
    </RemoteContext>
  )
}

const Desk = () => {
  const isLoaded = useRemoteState((state) => state.isLoaded)
  const hasDevice = useRemoteState((state) => state.chosenId !== null)
  if (!isLoaded)
    return (
      <main className="gate">
        <p role="status">{texts.loading}</p>
      </main>
    )
  if (!hasDevice)
    return (
      <main className="gate">
        <section className="card">
          <h2>{texts.noDevices}</h2>
          <p className="hint">{texts.noDevicesHint}</p>
        </section>
      </main>
    )
  return (
    <main className="desk">
      <div className="side">
        <DeviceList />
        <WayChoice />
        <ActivityList />
      </div>
      <div className="cards">
        <CommandCard />
        <TextCard />
        <MacroCard />
        <ControlCard />
        <ProfileCard />
        <WorkflowCard />
      </div>
    </main>
  )
}
