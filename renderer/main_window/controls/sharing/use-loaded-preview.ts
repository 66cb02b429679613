import { useEffect, useState } from 'react'
import { useParams } from 'react-router'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { useProfilesStore } from '#renderer/controls/profiles'
import type { UserDeviceProfile } from '#shared/devices'

/** What the last preview showed. It is asked for again once the editor holds something else. */
let shown: { readonly source: string; readonly profile: UserDeviceProfile | undefined } | null = null

const load = async (shareCode: string | undefined, profileId: string): Promise<string> => {
  const { loadPreview, loadPublicPreview, updateProfileState } = useEditProfileStore.getState()
  if (shareCode) return (await loadPreview(shareCode)).resultType
  const own = useProfilesStore.getState().allProfiles.find(({ id }) => id === profileId)
  if (!own) return (await loadPublicPreview(profileId)).resultType
  updateProfileState(own)
  return 'Ok'
}

export type PreviewFailure = 'refused' | 'unreachable'

/** Has the editor hold the profile that the route names, to look at it. */
export const useLoadedPreview = () => {
  const { shareCode, profileId = '' } = useParams()
  const [failure, setFailure] = useState<PreviewFailure | null>(null)
  const [tries, setTries] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a further try is asked for by its number
  useEffect(() => {
    const source = shareCode ? `share ${shareCode}` : `profile ${profileId}`
    const { originalProfile, setIsPreview } = useEditProfileStore.getState()
    setIsPreview(true)
    setFailure(null)
    if (shown?.source === source && shown.profile === originalProfile) return
    let isLeft = false
    const show = async () => {
      const result = await load(shareCode, profileId)
      if (isLeft) return
      const editor = useEditProfileStore.getState()
      if (result === 'Ok') {
        shown = { source, profile: editor.originalProfile }
        return
      }
      shown = null
      editor.setDefaultProfile('en-us')
      setFailure(['Offline', 'NoResponse'].includes(result) ? 'unreachable' : 'refused')
    }
    void show()
    return () => {
      isLeft = true
    }
  }, [shareCode, profileId, tries])

  return { shareCode, failure, tryAgain: () => setTries(tries + 1) }
}
