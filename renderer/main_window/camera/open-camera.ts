export interface OpenCamera {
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
  const close = () => {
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
  return { close }
}
