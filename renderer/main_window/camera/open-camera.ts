export interface OpenCamera {
  /**
   * Whether a picture has come since this was asked last. When another program takes the camera, or the computer wakes
   * up, the last one may stand still: a head that was tilted in it would move the pointer for ever.
   */
  hasNewPicture(): boolean
  close(): void
}

/** More would only cost time: faces are found in a picture of this size. */
const picture = { width: { ideal: 640 }, height: { ideal: 480 }, frameRate: { ideal: 30 } }

/** Shows a camera's picture on the element; without an id the system's own choice. */
export const openCamera = async (
  video: HTMLVideoElement,
  deviceId: string | null,
  /** The camera was pulled out, or taken away. */
  onLost: () => void,
): Promise<OpenCamera> => {
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { ...picture, ...(deviceId && { deviceId: { exact: deviceId } }) },
  })
  let isNew = false
  const notePicture = () => {
    isNew = true
    request = video.requestVideoFrameCallback(notePicture)
  }
  let request = video.requestVideoFrameCallback(notePicture)
  const hasNewPicture = () => {
    const wasNew = isNew
    isNew = false
    return wasNew
  }
  const close = () => {
    video.cancelVideoFrameCallback(request)
    for (const track of stream.getTracks()) track.stop()
    if (video.srcObject === stream) video.srcObject = null
  }
  for (const track of stream.getTracks()) track.addEventListener('ended', onLost)
  try {
    video.srcObject = stream
    await video.play()
  } catch (error) {
    close()
    throw error
  }
  return { hasNewPicture, close }
}
